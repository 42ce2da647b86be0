import { Service } from '@angular/core';
// eslint-disable-next-line @typescript-eslint/no-restricted-imports
import { PopoverController as KitController } from '@ionic/angular/popover-controller';

/** The kit's own needs a provider at the start, which would bring its popovers into the first load. */
@Service()
export class PopoverController extends KitController {}
