export { PlaceholderPage as UnsubscribePage } from '../shared-ui/placeholder-page/placeholder-page';
