/*
 * Chooses the panel that home shows for a company: installation orders, the meter round or the
 * dashboard. The edition and the person's permissions decide, and the first match wins.
 */
import { lazy, Suspense } from 'react';
import type { Company } from '../api/session';
import { AppConfig, Edition } from '../core/config';
import { getPermission } from '../core/session';
import { LoadingSpinner } from '../ui/LoadingSpinner';
import { Dashboard } from './dashboard/Dashboard';
import { readsMeters } from './Home';

/**
 * Loaded on first use, so whoever sees the dashboard does not wait for these screens; Suspense
 * shows the spinner meanwhile.
 */
const InstallationOrdersHome = lazy(() => import('../installation/InstallationOrdersHome'));
const WaterUtilityHome = lazy(() => import('../water/WaterUtilityHome'));

/** What home shows: the figures of the company, or the work of those who go out with the app. */
export function EditionPanel({ company }: { company: Company }) {
  if (AppConfig.COMPANY_TYPE_ID === Edition.SHOP && getPermission('createinstalationorder')) {
    return (
      <Suspense fallback={<LoadingSpinner />}>
        <InstallationOrdersHome />
      </Suspense>
    );
  }
  // The same test lets Home skip its loading state.
  if (readsMeters()) {
    return (
      <Suspense fallback={<LoadingSpinner />}>
        <WaterUtilityHome company={company} />
      </Suspense>
    );
  }
  return <Dashboard company={company} />;
}
