/*
 * Draws the rows for what a consultation has gathered: findings as a bulleted heading with an
 * optional observation, procedures as a chosen row with a picture. Neither row keeps state; the
 * data and the removal handler come from whoever renders them.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { Procedure } from '../../api/medical';
import { UploadPaths } from '../../api/paths';
import { Picture } from '../../ui/Picture';
import { Ink, Palette } from '../../ui/palette';
import { ChosenRow } from '../../ui/Section';
import { CommonStyles } from '../../ui/styles';
import { type Finding, headingOf } from './findings';

/** A diagnosis, a study or a medicine. */
export const FindingRow = ({ finding, children }: { finding: Finding; children?: ReactNode }) => (
  <View style={styles.row}>
    <View style={CommonStyles.fill}>
      <Text style={CommonStyles.textBold}>• {headingOf(finding)}</Text>
      {!!finding.observation && <Text style={styles.note}>{finding.observation}</Text>}
    </View>
    {children}
  </View>
);

interface ProcedureProps {
  procedure: Procedure;
  note: string;
  /**
   * Handed on as it is, undefined included, so the caller decides whether the row gets a handler.
   */
  onRemove?: () => void;
}

/**
 * The note is the caller's text, not a field of the procedure. The picture is looked up in the
 * products folder, with the doctor image named as fallback.
 */
export const ProcedureRow = ({ procedure, note, onRemove }: ProcedureProps) => (
  <ChosenRow
    name={procedure.name}
    note={note}
    onRemove={onRemove}
    before={
      <Picture
        folder={UploadPaths.PRODUCT_URL}
        file={procedure.photo_url}
        fallback="doctor"
        size={48}
        style={CommonStyles.imageContainer}
      />
    }
  />
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 56,
    paddingLeft: 12,
    paddingVertical: 6,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: Palette.divider,
  },
  note: { fontSize: 15, color: Ink.faint, marginTop: 2 },
});
