import Svg, { Circle, Path } from 'react-native-svg';
import { Palette } from './palette';

/** The logo of the built edition: a paid receipt, in the edition's colours. */
export const getAppImage = (size: number) => (
  <Svg width={size} height={size} viewBox="0 0 100 100" aria-hidden>
    <Circle cx={50} cy={50} r={50} fill={Palette.main} />
    <Path d="M0 50a50 50 0 0 0 100 0C80 62 60 40 40 50S12 60 0 50Z" fill={Palette.secondary} opacity={0.55} />
    <Path d="M30 22h40v54l-6.7-5-6.6 5-6.7-5-6.7 5-6.6-5-6.7 5Z" fill="white" />
    <Path d="M38 33h24M38 42h15" stroke={Palette.statusbar} strokeWidth={4} strokeLinecap="round" />
    <Path
      d="m40 56 7 7 14-14"
      stroke={Palette.main}
      strokeWidth={6}
      strokeLinecap="round"
      strokeLinejoin="round"
      fill="none"
    />
  </Svg>
);
