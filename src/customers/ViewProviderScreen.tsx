/*
 * Shows one provider in full, for reading only, from the object that the scene was opened with;
 * nothing is loaded here. A banner with picture and name comes first, then the single facts, then
 * a Part for each of the lists of phones, emails, accounts and agents. Part leaves out an empty
 * list together with its title, and Cells draws both the column heads and the rows, which keeps
 * them in line.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { UploadPaths } from '../api/paths';
import type { Provider } from '../api/provider';
import { router } from '../core/router';
import { inkOnWhite } from '../ui/contrast';
import { HeaderBar, headerColor, headerInk } from '../ui/HeaderBar';
import { Icon, type IconName } from '../ui/Icon';
import { Picture } from '../ui/Picture';
import { Ink, Palette } from '../ui/palette';
import { Facts } from '../ui/Section';
import { CommonStyles } from '../ui/styles';

/**
 * Worked out once as the module loads, and shared by the icon and the title of each Part.
 */
const MAIN = inkOnWhite(Palette.main);

/** All that is known of a provider, to read. */
export default function ViewProviderScreen({ provider }: { provider: Provider }) {
  // Added to the padding below the content, so that the last entry can be scrolled clear of the
  // system's edge: an inset of 34 gives 58.
  const { bottom } = useSafeAreaInsets();
  // A fact that is null or empty is dropped along with its label, so no label stands without a
  // value.
  const facts = [
    { label: 'Cédula Jurídica:', value: provider.ced_juridical },
    { label: 'Dirección:', value: provider.address },
    { label: 'Razón Social:', value: provider.social_reazon },
    { label: 'Observación:', value: provider.observation },
  ].filter(({ value }) => value);
  // All four lists must be arrays, since they are mapped without a check. Keys come from the data:
  // the phone's joins number and extension, so one number with extensions 1 and 2 gives two
  // different keys.
  return (
    <View style={[CommonStyles.screen, styles.screen]}>
      <HeaderBar title="" onBack={() => router.back()} />
      <ScrollView contentContainerStyle={{ paddingBottom: 24 + bottom }}>
        <View style={styles.banner}>
          <Picture
            folder={UploadPaths.PROVIDER_URL}
            file={provider.photo_url}
            fallback="truck-outline"
            size={110}
            style={styles.picture}
          />
          <Text style={styles.name}>{provider.company_name}</Text>
        </View>
        <View style={styles.body}>
          <View style={styles.facts}>
            <Facts facts={facts} />
          </View>
          <Part title="Teléfonos:" icon="phone" head={['Número', 'Extensión']}>
            {provider.phone_list.map(({ number, ext }) => (
              <Cells key={`${number} ${ext}`} texts={[number, ext]} />
            ))}
          </Part>
          <Part title="Correos electrónicos:" icon="email">
            {provider.email_list.map(({ email }) => (
              <Cells key={email} texts={[email]} />
            ))}
          </Part>
          <Part title="Cuentas Bancarias:" icon="cash" head={['Banco', 'Número de cuenta']}>
            {provider.account_list.map(({ banking_entity, account_number }) => (
              <Cells key={account_number} texts={[banking_entity, account_number]} />
            ))}
          </Part>
          <Part title="Agentes:" icon="account">
            {provider.agent_list.map(({ photo_url, name, phone }) => (
              <View key={name} style={styles.agent}>
                <Picture
                  folder={UploadPaths.CUSTOMER_URL}
                  file={photo_url}
                  fallback="account"
                  size={48}
                  style={CommonStyles.imageContainer}
                />
                <View style={CommonStyles.fill}>
                  <Text style={CommonStyles.text}>{name}</Text>
                  <Text style={CommonStyles.note}>{phone}</Text>
                </View>
              </View>
            ))}
          </Part>
        </View>
      </ScrollView>
    </View>
  );
}

/**
 * The children have to be an array, because Part counts them to tell whether there is anything to
 * show.
 */
interface PartProps {
  title: string;
  icon: IconName;
  head?: string[];
  children: ReactNode[];
}

/**
 * Put exactly one mapped list inside. It then arrives as the children array itself, so an empty
 * list has length 0 and nothing is drawn, not even the title. With a second element beside it,
 * children would be an array of two, and an empty list would still show its title.
 */
const Part = ({ title, icon, head, children }: PartProps) =>
  children.length > 0 && (
    <View style={styles.part}>
      <View style={styles.title}>
        <Icon name={icon} color={MAIN} />
        <Text style={[CommonStyles.textBold, { color: MAIN }]}>{title}</Text>
      </View>
      {head && <Cells texts={head} bold />}
      {children}
    </View>
  );

/**
 * Made for one or two texts: the first column gets the key 'first' and any other 'second', so a
 * third would repeat a key. A null text, such as a phone without extension, still takes its
 * column, and the rows stay aligned.
 */
const Cells = ({ texts, bold }: { texts: (string | null)[]; bold?: boolean }) => (
  <View style={styles.cells}>
    {texts.map((text, column) => (
      <Text key={column === 0 ? 'first' : 'second'} style={[CommonStyles.text, CommonStyles.fill, bold && styles.bold]}>
        {text}
      </Text>
    ))}
  </View>
);

/**
 * The picture's radius of 55 is half the size of 110 given above, which makes it a circle; change
 * both together. The facts reach 12 into the body's padding of 16, so they begin 4 from its edge.
 */
const styles = StyleSheet.create({
  screen: { backgroundColor: 'white' },
  banner: { alignItems: 'center', gap: 10, padding: 20, backgroundColor: headerColor },
  picture: { borderRadius: 55, borderWidth: 3, borderColor: 'white', backgroundColor: 'white', overflow: 'hidden' },
  name: { fontSize: 22, fontWeight: 'bold', color: headerInk, textAlign: 'center' },
  body: { width: '100%', maxWidth: 900, alignSelf: 'center', padding: 16 },
  // In line with what follows.
  facts: { marginHorizontal: -12 },
  part: { marginTop: 16 },
  title: { flexDirection: 'row', alignItems: 'center', gap: 10, marginBottom: 6 },
  cells: {
    flexDirection: 'row',
    gap: 12,
    paddingVertical: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  bold: { fontWeight: 'bold', color: Ink.soft },
  agent: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 64 },
});
