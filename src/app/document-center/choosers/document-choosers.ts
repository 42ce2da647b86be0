/*
 * Opens two modal choosers, one for a person and one for a file, and hands back what they close
 * with. Both go through `Modals.ask` under an id from `chooserIds`; the person chooser's answer is
 * passed on unchanged, while the file chooser's is first sorted into a choice or nothing.
 */
import { Service, inject } from '@angular/core';
import type { FolderType } from '../../core/constants/enumerations';
import { Modals } from '../../core/ui/modals';
import type { SignatureRequestType } from '../records';
import { chooserIds } from './chooser-ids';
import type { FilingCenterResult, PersonChoice, PersonRequest } from './chooser.records';
import { DocumentCenterRecipientsComponent } from './document-center-recipients-component';
import { FilingCenterComponent } from './filing-center-component';
import { peopleTitle } from './people-list-component';

/** The choosers of a new request. Each answers with nothing when it is closed without a choice. */
@Service()
export class DocumentChoosers {
  private readonly modals = inject(Modals);

  choosePerson(request: PersonRequest): Promise<PersonChoice | undefined> {
    const title = peopleTitle(request.recipientType);
    return this.modals.ask({
      id: chooserIds.people,
      label: title,
      component: DocumentCenterRecipientsComponent,
      componentProps: request,
    });
  }

  async chooseFile(
    selectedItem: SignatureRequestType,
    selectedFolderType: FolderType,
  ): Promise<FilingCenterResult | undefined> {
    const result = await this.modals.ask<FilingCenterResult | { dismissed: false }>({
      id: chooserIds.filingCenter,
      label: 'TITLES.CHOOSE_FILLING_CENTER',
      component: FilingCenterComponent,
      componentProps: { selectedItem, selectedFolderType },
    });
    // `dismissed: true` marks a made choice here. Both `{ dismissed: false }` from cancelling and
    // a missing result become `undefined`, so callers just test for a value.
    return result?.dismissed ? result : undefined;
  }
}
