/*
 * Shows one button for each kind of field the design's type allows, and no buttons while the
 * store's myPaletteSign() is truthy. Signature and text boxes go straight to the store. A checkbox
 * first goes through a popover, and its answer either adds one field at once or leads on to a
 * dialog about groups. That dialog returns an optional group name and a list of label choices,
 * which become a group and its fields in the store.
 */
import { Component, inject } from '@angular/core';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Modals } from '../../core/ui/modals';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { CheckboxGroupComponent, type GroupChoice } from './checkbox-group-component';
import { DesignStore } from './design-store';
import {
  SignatureMorePalettesComponent,
  type MorePalette,
} from './signature-more-palettes-component';

/** The buttons that add fields. */
@Component({
  selector: 'app-design-tools',
  imports: [TranslatePipe],
  template: `
    @if (!store.myPaletteSign()) {
      <div class="tools">
        @if (type.signaturepaletteAllowed) {
          <button type="button" (click)="store.addField({ paletteType: 'Sign' })">
            {{ 'BUTTONS.ADD_SIGN_BOX' | translate }}
          </button>
        }
        @if (type.textBoxpaletteAllowed) {
          <button type="button" (click)="store.addField({ paletteType: 'Text' })">
            {{ 'BUTTONS.ADD_TEXT_BOX' | translate }}
          </button>
        }
        @if (type.checkBoxpaletteAllowed) {
          <button
            type="button"
            [attr.aria-label]="'BUTTONS.ADD_CHECK_BOX' | translate"
            (click)="morePaletteButton($event)"
          >
            {{ plusButton ? '+' : ('BUTTONS.ADD_CHECK_BOX' | translate) }}
          </button>
        }
      </div>
    }
  `,
  styles: `
    @use '../page/bars';
    @include bars.tools;
  `,
})
export class DesignTools {
  protected readonly store = inject(DesignStore);
  private readonly modals = inject(Modals);
  private readonly texts = inject(TextService);

  protected readonly type = this.store.design.type;
  /**
   * The checkbox button shrinks to a plus sign only where both other buttons stand beside it; its
   * aria-label keeps the full wording either way.
   */
  protected readonly plusButton =
    this.type.signaturepaletteAllowed && this.type.textBoxpaletteAllowed;

  protected readonly morePaletteButton = oneAtATime(async (event: Event) => {
    if (!this.store.showSignDoc()) return;
    const popover = await this.modals.createPopover({
      component: SignatureMorePalettesComponent,
      componentProps: { checkBoxGroupAllowed: Boolean(this.type.checkBoxGroupAllowed) },
      cssClass: 'common-blue-popover more-palette-button',
      mode: 'ios',
      event,
      side: 'top',
      label: 'BUTTONS.ADD_CHECK_BOX',
    });
    popover.style.setProperty('--width', '16rem');
    // Asked for before present(), so a dismissal that comes while the popover is still opening is
    // already being listened for.
    const closed = popover.onDidDismiss<MorePalette>();
    await popover.present();
    const { data: wanted } = await closed;
    if (!wanted) return;

    // A choice of 'group' counts as labelled too; only 'withoutLabel' turns the label off.
    const checkboxLabel = wanted !== 'withoutLabel';
    // Once a group has been made, even a single checkbox goes through the dialog, which then opens
    // on 'addToExisting'.
    if (wanted === 'group' || this.store.hasMadeGroup()) {
      await this.addCheckboxGroup(wanted === 'group', checkboxLabel);
    } else {
      await this.store.addField({ paletteType: 'Checkbox', checkboxLabel });
    }
  });

  private async addCheckboxGroup(isGroupWanted: boolean, checkboxLabel: boolean): Promise<void> {
    const ofGroupButton = this.store.hasMadeGroup() ? 'groups' : 'newGroup';
    const data = await this.modals.askUntilClosed<GroupChoice>({
      component: CheckboxGroupComponent,
      componentProps: {
        firstView: isGroupWanted ? ofGroupButton : 'addToExisting',
        checkboxLabel,
        groupNames: this.store.signatureGroupDetails(),
        multipleCheckBoxAllowed: Boolean(this.type.multipleCheckBoxAllowed),
      },
      label: 'LABELS.CHECKBOX_GROUP',
    });
    if (!data) return;
    const { groupName, labels } = data;
    // The group is added before the fields that carry its name.
    if (groupName) this.store.addGroup(groupName);
    // One checkbox is added per entry in labels, and each is awaited, so the next starts only when
    // the store has finished with the last.
    for (const hasLabel of labels) {
      await this.store.addField({ paletteType: 'Checkbox', checkboxLabel: hasLabel, groupName });
    }
  }
}
