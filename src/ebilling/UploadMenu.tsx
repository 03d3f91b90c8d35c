/*
 * A button opens a list of three ways to upload a document, and the one picked is reported to the
 * parent as its option code. Nothing is uploaded here; the sole state is whether the list is open.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { UploadOption } from '../api/document';
import { Button } from '../ui/Button';
import { Icon, type IconName } from '../ui/Icon';
import { Ink } from '../ui/palette';
import { Options } from '../ui/SelectField';
import { CommonStyles } from '../ui/styles';

/**
 * The codes are those that Reception.upload takes: 1 uploads without asking for an activity, 2 and
 * 3 ask for one first.
 */
const CHOICES: { option: UploadOption; label: string; icon: IconName }[] = [
  { option: 1, label: 'Subir XML', icon: 'upload' },
  { option: 2, label: 'Subir y aceptar XML', icon: 'check-circle-outline' },
  { option: 3, label: 'Subir y rechazar XML', icon: 'close-circle-outline' },
];

interface Props {
  disabled: boolean;
  onSelect: (option: UploadOption) => void;
}

/** Three ways to hand in a supplier's document. */
export function UploadMenu({ disabled, onSelect }: Props) {
  // The list is mounted just while this is true. It reports positions, so position 1 becomes
  // option 2; the null index means that no choice is preselected.
  const [open, setOpen] = useState(false);
  return (
    <>
      <Button label="Subir XML" icon="upload" disabled={disabled} onPress={() => setOpen(true)} />
      {open && (
        <Options
          title="Documento de un proveedor"
          items={CHOICES}
          index={null}
          renderRow={({ label, icon }) => (
            <View style={styles.choice}>
              <Icon name={icon} color={Ink.soft} />
              <Text style={CommonStyles.text}>{label}</Text>
            </View>
          )}
          onClose={() => setOpen(false)}
          onSelect={(position) => onSelect(CHOICES[position].option)}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({ choice: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 14 } });
