import { Service, inject } from '@angular/core';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Modals } from '../../core/ui/modals';
import { SignUpComponent, sheetTitle } from './sign-up-component';

/** Opens the sheet about accounts over any page. Load it when asked: sheets are big. */
@Service()
export class SignUpSheet {
  private readonly modals = inject(Modals);

  /** Tells how to get an account, or how to have one deleted. */
  readonly open = oneAtATime<[isDeleteAccount?: boolean]>(async (isDeleteAccount = false) => {
    await this.modals.show({
      component: SignUpComponent,
      componentProps: { isDeleteAccount },
      label: sheetTitle(isDeleteAccount),
      mode: 'ios',
      initialBreakpoint: 0.3,
      breakpoints: [0.3, 0.5, 1],
      // A mouse wheel could not pull it taller.
      expandToScroll: false,
    });
  });
}
