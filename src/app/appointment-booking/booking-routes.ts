import { Routes } from '@angular/router';
import { PlaceholderPage } from '../shared-ui/placeholder-page/placeholder-page';

export const routes: Routes = [
  { path: '**', component: PlaceholderPage, data: { title: 'TITLES.APPOINTMENT_BOOKING' } },
];
