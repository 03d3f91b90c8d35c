/*
 * Draws a white rounded block around a group of payment fields, with an optional heading above
 * them. The icon is part of the heading, so one passed without a title is not drawn. The block
 * pads its top and sides only: space at the bottom is up to the children.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '../ui/Icon';
import { Ink, Palette } from '../ui/palette';

interface Props {
  /** A single field that has its own label needs none. */
  title?: string;
  icon?: IconName;
  children: ReactNode;
}

/** One titled block of the payment form. */
export const Section = ({ title, icon, children }: Props) => (
  <View style={styles.section}>
    {title && (
      <View style={styles.head}>
        {icon && <Icon name={icon} size={18} color={Ink.soft} />}
        <Text style={styles.title}>{title}</Text>
      </View>
    )}
    {children}
  </View>
);

const styles = StyleSheet.create({
  section: { backgroundColor: 'white', borderRadius: 10, paddingHorizontal: 12, paddingTop: 8 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 6, marginBottom: 8 },
  title: { fontSize: 15, fontWeight: 'bold', color: Palette.primary_text },
});
