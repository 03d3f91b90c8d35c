import { observer } from 'mobx-react-lite';
import { Image, ScrollView, StyleSheet, View } from 'react-native';
import { isSet } from '../api/answers';
import { UploadPaths } from '../api/paths';
import { preferences } from '../platform/preferences';
import { getCompanyIcon } from '../ui/editionIcons';
import { Icon } from '../ui/Icon';
import { PaperView } from '../ui/PaperView';
import { Ink, Palette } from '../ui/palette';
import { OptionNumber } from './TemplateOptionRow';
import type { Templates } from './Templates';

/** The paper that the printer will bring, with the number of each option beside what it put there. */
export const TemplatePreview = observer(function TemplatePreview({ screen }: { screen: Templates }) {
  const { paper, setting } = screen;
  if (!paper || !setting) return null;
  return (
    <ScrollView style={styles.desk} contentContainerStyle={styles.content}>
      <PaperView
        paper={paper}
        badgeOf={screen.numberOf}
        logo={isSet(setting.show_company_logo) ? <Logo file={setting.company_photo_url} /> : undefined}
        style={styles.paper}
      />
    </ScrollView>
  );
});

const Logo = ({ file }: { file?: string | null }) => (
  <View style={styles.logo}>
    {file ? (
      <Image
        source={{ uri: preferences.get<string>('api_image') + UploadPaths.COMPANY_URL + file }}
        style={styles.picture}
        resizeMode="contain"
      />
    ) : (
      <Icon name={getCompanyIcon()} size={96} color={Ink.soft} />
    )}
    <View style={styles.number}>
      <OptionNumber number={1} />
    </View>
  </View>
);

const styles = StyleSheet.create({
  desk: { backgroundColor: Palette.background },
  content: { alignItems: 'center', padding: 12, paddingBottom: 32 },
  paper: { width: '100%', maxWidth: 500 },
  logo: { alignSelf: 'center', padding: 12 },
  picture: { width: 140, height: 120, filter: 'grayscale(1)' },
  number: { position: 'absolute', top: 0, left: 0 },
});
