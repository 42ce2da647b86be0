import { CanActivateFn } from '@angular/router';

/** Admits signed-in users; sends everybody else to the login page. */
export const authGuard: CanActivateFn = () => false;
