/*
 * Shows the raw text of an XML document as a strip of selectable text blocks, cut by piecesOf so
 * that no single view has to hold all of it.
 */
import { useMemo } from 'react';
import { Platform, StyleSheet, Text } from 'react-native';
import { breaksAnywhere, DocumentStrip } from './DocumentStrip';
import { piecesOf } from './pieces';

/** A supplier's document as it was sent. */
export default function XmlcontentScreen({ xml }: { xml: string }) {
  // Cutting walks the whole text, so it is done again only when xml changes.
  const pieces = useMemo(() => piecesOf(xml), [xml]);
  return (
    <DocumentStrip
      rows={pieces}
      renderRow={(piece) => (
        <Text style={styles.text} selectable>
          {piece}
        </Text>
      )}
    />
  );
}

const styles = StyleSheet.create({
  text: {
    paddingHorizontal: 14,
    fontSize: 14,
    lineHeight: 20,
    fontFamily: Platform.select({ ios: 'Menlo', default: 'monospace' }),
    ...breaksAnywhere,
  },
});
