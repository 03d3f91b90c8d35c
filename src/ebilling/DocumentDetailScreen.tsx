/*
 * Draws one received document as a strip of paper. The tree from the XML goes through
 * shownDocument once, and its parts are dealt out to DocumentStrip: title, parties and column
 * headings above, the items as rows, the sums below. Lines and Summary only lay out pairs of label
 * and text that are ready to be shown; nothing is calculated here. The labels do more than inform,
 * since they serve as React keys and decide which lines are set in bold.
 */
import { useMemo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { XmlDocumentTree } from '../platform/xml';
import { Ink, Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';
import { DocumentStrip } from './DocumentStrip';
import { type Line, shownDocument } from './receivedDocument';

/** A supplier's invoice or note, read from its own XML. */
export default function DocumentDetailScreen({ json }: { json: XmlDocumentTree }) {
  // The tree is read again only when json is another object, so whoever passes it should keep the
  // same one between renders.
  const document = useMemo(() => shownDocument(json), [json]);
  // Issuer, receiver and summary may be absent, and their blocks are then left out. Without items
  // the column headings go too, while the title block is still drawn.
  const { title, heading, issuer, receiver, items, summary } = document;
  return (
    <DocumentStrip
      rows={items}
      above={
        <>
          <Lines title={title} lines={heading} />
          {issuer && <Lines title="Emisor" lines={issuer} />}
          {receiver && <Lines title="Receptor" lines={receiver} />}
          {items.length > 0 && (
            <View style={[styles.row, styles.head]}>
              <Text style={[styles.bold, styles.quantity]}>Cant</Text>
              <Text style={[styles.bold, CommonStyles.fill]}>Detalle</Text>
              <Text style={[styles.bold, styles.amount]}>Total</Text>
            </View>
          )}
        </>
      }
      renderRow={({ quantity, detail, total }, position) => (
        <View style={[styles.row, position > 0 && styles.separated]}>
          <Text style={[styles.text, styles.quantity]}>{quantity}</Text>
          <Text style={[styles.text, CommonStyles.fill]} numberOfLines={1}>
            {detail}
          </Text>
          <Text style={[styles.text, styles.amount]}>{total}</Text>
        </View>
      )}
      below={summary ? <Summary boxes={summary} /> : undefined}
    />
  );
}

/**
 * Labels are the keys, so no label may occur twice within one block. Nothing is put between label
 * and text: a space between them has to be part of the label.
 */
const Lines = ({ title, lines }: { title: string; lines: Line[] }) => (
  <View style={styles.block}>
    <Text style={CommonStyles.textBold}>{title}</Text>
    {lines.map(([label, text]) => (
      <Text key={label} style={styles.line} selectable>
        {label}
        <Text style={styles.text}>{text}</Text>
      </Text>
    ))}
  </View>
);

/** The last line of each box is its sum. */
function Summary({ boxes }: { boxes: Line[][] }) {
  // A box is known by the label of its first line, so it needs at least one line, and the first
  // labels of the boxes must differ.
  const { wide } = useShape();
  return (
    <View style={[styles.summary, wide && styles.half]}>
      {boxes.map((box) => (
        <View key={box[0][0]} style={styles.box}>
          {box.map(([label, text]) => {
            // The pattern covers the whole label: "Total gravado:" is bold, "Total IVA:" is not,
            // and just "Total:" also gets the larger size. Rewording a label where the document is
            // read changes its look here without any error.
            const sum = /^Total( gravado| exento| exonerado)?:$/.test(label);
            return (
              <View key={label} style={CommonStyles.spread}>
                <Text style={sum ? styles.bold : styles.text}>{label}</Text>
                <Text style={[sum ? styles.bold : styles.text, label === 'Total:' && styles.total]}>{text}</Text>
              </View>
            );
          })}
        </View>
      ))}
    </View>
  );
}

/**
 * Headings and rows share the widths of quantity and amount, which keeps the columns in line; the
 * detail takes what is left.
 */
const styles = StyleSheet.create({
  block: { padding: 14, gap: 3, borderBottomWidth: 1, borderBottomColor: Palette.divider },
  line: { fontSize: 15, color: Ink.faint },
  text: { fontSize: 15, color: 'black' },
  bold: { fontSize: 15, fontWeight: 'bold' },
  row: { flexDirection: 'row', gap: 10, paddingHorizontal: 14, paddingVertical: 7 },
  head: { paddingTop: 12 },
  separated: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: Palette.divider },
  quantity: { minWidth: 44 },
  amount: { minWidth: 96, textAlign: 'right' },
  summary: { padding: 14, gap: 10, borderTopWidth: 1, borderTopColor: Palette.divider },
  half: { width: '50%', alignSelf: 'flex-end' },
  box: { gap: 4, padding: 10, borderRadius: 8, backgroundColor: Palette.light },
  total: { fontSize: 18 },
});
