import { Service, inject } from '@angular/core';
import type { FolderType } from '../../core/constants/enumerations';
import type { SignatureRequestType } from '../records';
import { ChooserModals, chooserIds } from './chooser-modals';
import type { FilingCenterResult, PersonChoice, PersonRequest } from './chooser.records';
import { DocumentCenterRecipientsComponent } from './document-center-recipients-component';
import { FilingCenterComponent } from './filing-center-component';
import { peopleTitle } from './people-list-component';

/** The choosers of a new request. Each answers with nothing when it is closed without a choice. */
@Service()
export class DocumentChoosers {
  private readonly modals = inject(ChooserModals);

  choosePerson(request: PersonRequest): Promise<PersonChoice | undefined> {
    const title = peopleTitle(request.recipientType);
    return this.modals.open(chooserIds.people, title, DocumentCenterRecipientsComponent, request);
  }

  async chooseFile(
    selectedItem: SignatureRequestType,
    selectedFolderType: FolderType,
  ): Promise<FilingCenterResult | undefined> {
    const result = await this.modals.open<FilingCenterResult | { dismissed: false }>(
      chooserIds.filingCenter,
      'TITLES.CHOOSE_FILLING_CENTER',
      FilingCenterComponent,
      { selectedItem, selectedFolderType },
    );
    return result?.dismissed ? result : undefined;
  }
}
