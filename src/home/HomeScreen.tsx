/*
 * Puts the home screen together around one Home object that holds its state. The screen creates
 * and starts it, and the header and body are observers that redraw when the loading state, the
 * trouble or the chosen company changes. The header opens the menu and switches the company, and
 * the body shows a spinner, an error or the panel of the edition.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { router } from '../core/router';
import { storedCompanies } from '../core/session';
import { CompanyBar } from '../ui/CompanyBar';
import { CompanyChooser } from '../ui/CompanyChooser';
import { getProfileAvatar } from '../ui/DropdownRenderers';
import { Guard } from '../ui/Guard';
import { HeaderButton, headerColor, headerInk } from '../ui/HeaderBar';
import { LoadingSpinner } from '../ui/LoadingSpinner';
import { CommonStyles } from '../ui/styles';
import { EditionPanel } from './EditionPanel';
import { Home } from './Home';
import { HomeErrorPanel } from './HomeErrorPanel';
import { SideMenu } from './menu/SideMenu';

export default function HomeScreen() {
  // Created inside the initializer, so that redrawing keeps the same Home with its menu and chosen
  // company.
  const [home] = useState(() => new Home());
  // check catches its own failures, so the sale screen is preloaded after a failed check as well;
  // for a version that must be updated start does not end, and nothing is preloaded.
  useEffect(() => {
    // Most people come to sell: the sale screen gets ready while home looks up its figures.
    void home.start().then(() => router.preload('pos'));
  }, [home]);
  return (
    <View style={CommonStyles.screen}>
      <HomeHeader home={home} />
      <HomeBody home={home} />
      <SideMenu menu={home.menu} />
      <CompanyChooser choice={home.menu.companies} />
    </View>
  );
}

const HomeHeader = observer(function HomeHeader({ home }: { home: Home }) {
  const { top } = useSafeAreaInsets();
  // The name stands in the header only when there is exactly one company; otherwise the text is
  // empty but still keeps the profile button at the right.
  const companies = storedCompanies();
  return (
    <View style={[styles.header, { paddingTop: top }]}>
      <View style={styles.row}>
        <HeaderButton label="Menu" icon="menu" onPress={home.showMenu} />
        <Text style={styles.company} numberOfLines={2}>
          {companies.length === 1 && companies[0].name}
        </Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Perfil"
          onPress={() => router.open('profile')}
          style={({ pressed }) => [styles.profile, pressed && CommonStyles.pressed]}
        >
          {getProfileAvatar(38)}
        </Pressable>
      </View>
      <CompanyBar index={home.companyIndex} onSelect={home.selectCompany} />
    </View>
  );
});

const HomeBody = observer(function HomeBody({ home }: { home: Home }) {
  // Read from home while drawing, which is how the observer learns what to redraw for.
  const { loading, trouble, failure, company } = home;
  if (loading) return <LoadingSpinner />;
  // A failure can be tried again. Without a company there is trouble but no failure, so onRetry is
  // undefined and only signing out is offered. The methods can be passed bare because Home binds
  // them.
  if (trouble) return <HomeErrorPanel text={trouble} onRetry={failure && home.check} onSignOut={home.signOut} />;
  return (
    company && (
      <Guard>
        <EditionPanel company={company} />
      </Guard>
    )
  );
});

const styles = StyleSheet.create({
  header: { backgroundColor: headerColor },
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 56, paddingHorizontal: 4 },
  company: { flex: 1, textAlign: 'center', fontSize: 18, fontWeight: 'bold', color: headerInk },
  profile: { minWidth: 60, minHeight: 52, alignItems: 'center', justifyContent: 'center' },
});
