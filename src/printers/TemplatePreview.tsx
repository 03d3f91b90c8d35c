/*
 * Draws the sample paper of the template and scrolls to the place of the latest change. The paper
 * comes from Templates, drawn a little behind the typing; once it or the latest option changes, an
 * effect works out the depth of that option and moves the view there. Scrolling needs the measured
 * heights of paper and view, which are kept in a ref by the layout callbacks.
 */
import { observer } from 'mobx-react-lite';
import { useDeferredValue, useEffect, useMemo, useRef } from 'react';
import { Image, ScrollView, StyleSheet, View } from 'react-native';
import { isSet } from '../api/answers';
import { UploadPaths } from '../api/paths';
import { preferences } from '../platform/preferences';
import { getCompanyIcon } from '../ui/editionIcons';
import { Icon } from '../ui/Icon';
import { depthOf, PaperView } from '../ui/PaperView';
import { Ink, Palette } from '../ui/palette';
import { TornEdge } from '../ui/TornEdge';
import { OptionNumber } from './TemplateOptionRow';
import type { Templates } from './Templates';

/** The paper that the printer will bring, with the number of each option beside what it put there. */
export const TemplatePreview = observer(function TemplatePreview({ screen }: { screen: Templates }) {
  const { setting, latest } = screen;
  // Typing goes on while the paper is drawn.
  const paper = useDeferredValue(screen.paper);
  const file = setting?.company_photo_url;
  const withLogo = isSet(setting?.show_company_logo);
  // Keeps the same element until the photo or its flag changes, so edits of other options do not
  // render the logo again.
  const logo = useMemo(() => withLogo && <Logo file={file} />, [withLogo, file]);
  const desk = useRef<ScrollView>(null);
  // A ref and not state, as a new measurement must not cause another render.
  const sizes = useRef({ paper: 0, desk: 0 });
  const showLatest = () => {
    const { paper: length, desk: height } = sizes.current;
    // Puts the change a third of the way down the view. At depth 0.5 of a paper 1200 long in a
    // view of 600 it scrolls to 600 - 200 = 400; at 0.1 the result of -80 becomes 0.
    if (screen.latest)
      desk.current?.scrollTo({ y: Math.max(0, depthOfLatest(screen) * length - height / 3), animated: true });
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change is looked for, also a second one of the same option
  useEffect(showLatest, [latest, paper]);
  // Has to stay below the hooks, which must run in the same order on every render, with a paper or
  // without.
  if (!paper) return null;
  return (
    <ScrollView
      ref={desk}
      style={styles.desk}
      contentContainerStyle={styles.content}
      onLayout={({ nativeEvent }) => {
        sizes.current.desk = nativeEvent.layout.height;
      }}
      onContentSizeChange={(_width, height) => {
        // The effect may have run before there was a length, and so scrolled to 0; the first
        // measurement makes up for that. Later sizes only get noted.
        const first = sizes.current.paper === 0;
        sizes.current.paper = height;
        if (first) showLatest();
      }}
    >
      <View style={styles.strip}>
        <TornEdge />
        <PaperView paper={paper} badgeOf={screen.numberOf} logo={logo} style={styles.paper} />
        <TornEdge lower />
      </View>
    </ScrollView>
  );
});

/** Where on the paper the latest change is, from 0 to 1; what was switched off stood below the option before it. */
function depthOfLatest({ paper, options, latest }: Templates): number {
  // Ends with the latest option itself. If it is not among the options, findIndex gives -1 and the
  // slice is empty, so the depth is 0.
  const before = options.slice(0, options.findIndex(({ flag }) => flag === latest) + 1);
  const depths = before.map(({ flag }) => paper && depthOf(paper, flag));
  // The nearest option that is on the paper wins: depths of 0.1, 0.3 and undefined, the last being
  // the one switched off, give 0.3.
  return depths.findLast((depth) => depth !== undefined) ?? 0;
}

/**
 * The logo is no line of the paper, so its number is written here: it is the first option.
 */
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
  strip: { width: '100%', maxWidth: 500 },
  paper: { boxShadow: 'none' },
  logo: { alignSelf: 'center', padding: 12 },
  picture: { width: 140, height: 120, filter: 'grayscale(1)' },
  number: { position: 'absolute', top: 0, left: 0 },
});
