import type { Animation, AnimationBuilder } from '@ionic/core';
import { createAnimation } from '@ionic/core/components';

/** Long enough for the kit to swap the pages, too short to make anyone wait. */
const shortest = 10;

interface TransitionOptions {
  enteringEl: HTMLElement;
  leavingEl?: HTMLElement;
  direction?: 'forward' | 'back';
  duration?: number;
}

/** Slides the upper of two pages in or out while the lower one fades. */
export const pageTransition: AnimationBuilder = (_outlet, options: TransitionOptions) => {
  const forward = options.direction === 'forward';
  const entering = createAnimation()
    .addElement(pageOf(options.enteringEl) ?? [])
    .beforeRemoveClass('ion-page-invisible');
  const leaving = createAnimation().addElement(pageOf(options.leavingEl) ?? []);
  if (forward) {
    slide(entering, '100%', '0');
    leaving.fromTo('opacity', '1', '0.25');
  } else {
    slide(leaving, '0', '100%');
    entering.fromTo('opacity', '0.25', '1');
  }
  return createAnimation()
    .duration(options.duration || shortest)
    .easing('cubic-bezier(0.3, 0, 0.66, 1)')
    .addAnimation([entering, leaving]);
};

function slide(animation: Animation, from: string, to: string): void {
  animation.fromTo('transform', `translateX(${from})`, `translateX(${to})`);
}

function pageOf(view?: HTMLElement): Element | null | undefined {
  if (!view || view.classList.contains('ion-page')) return view;
  return view.querySelector(':scope > .ion-page, :scope > ion-nav, :scope > ion-tabs');
}
