export { PlaceholderPage as UserConsentPage } from '../shared-ui/placeholder-page/placeholder-page';
