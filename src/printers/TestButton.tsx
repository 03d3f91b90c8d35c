import { StyleSheet, Text, View } from 'react-native';
import { Button } from '../ui/Button';
import { Ink } from '../ui/palette';

/** Stands below a printer's fields: paper in the hand says more than they do. */
export const TestButton = ({ onPress }: { onPress: () => void }) => (
  <View style={styles.box}>
    <Button label="Imprimir prueba" icon="printer-check" kind="outline" onPress={onPress} />
    <Text style={styles.note}>
      La prueba muestra si la impresora responde y si la cantidad de caracteres es la de su papel.
    </Text>
  </View>
);

const styles = StyleSheet.create({
  box: { alignItems: 'center', gap: 8, marginTop: 8 },
  note: { maxWidth: 420, fontSize: 14, textAlign: 'center', color: Ink.faint },
});
