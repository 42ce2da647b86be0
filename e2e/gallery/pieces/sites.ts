/*
 * Shows the site filter in six states, from several chosen sites to a clinic with
 * `enable_multisite` at '0'.
 */
import { SitesComponent } from '../../../src/app/shared-ui/sites/sites-component';
import type { GalleryStates } from '../state';

const component = SitesComponent;
/**
 * Ids count from 1 in the order of the names, so a name put in between shifts the later ones and
 * changes whom `selectedSiteIds` means: 2 is Eastgate now.
 */
const availableSites = [
  'Harbour Street',
  'Eastgate',
  'Millbrook',
  'Saint Bartholomew and Saint Anne Home Infusion Centre, North Campus',
  'Westfield',
  'Old Mill Lane',
  'Riverside',
].map((name, index) => ({ id: index + 1, name }));

export const states: GalleryStates = {
  several: { component, inputs: { availableSites, selectedSiteIds: [2, 1, 3, 5, 6] } },
  own: { component },
  one: {
    component,
    inputs: { singleSiteSelection: true, mandatory: true, siteLabel: 'LABELS.ADMISSION_SITES' },
  },
  home: { component, inputs: { isHomeSiteEnabled: true, singleSiteSelection: true } },
  locked: { component, inputs: { disableFilter: true } },
  'one-site-clinic': { component, config: { enable_multisite: '0' } },
};
