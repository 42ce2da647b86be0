/*
 * Leads the user from an action sheet to a document that is held for the request. A phone or
 * browser source may first ask for a person and then opens the file picker; a filing center folder
 * opens a chooser whose answer can bring the file, its people, sites and folders at once. The
 * results are not returned: they land in `HeldDocument`, `ChosenPeople` and `RequestDraft`, which
 * this class shares with the rest of the page.
 */
import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { Subject } from 'rxjs';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import type { FolderType } from '../../core/constants/enumerations';
import { PlatformInfo } from '../../core/device/platform-info';
import { latestNavigation } from '../../core/helpers/latest-navigation';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { TextService } from '../../core/ui/text-service';
import type { FilingCenterResult } from '../choosers/chooser.records';
import { DocumentChoosers } from '../choosers/document-choosers';
import { FileIntake } from '../files/file-intake';
import type { FileSource } from '../files/file-rules';
import { FileSelectionModal } from '../files/file-selection-modal';
import { RequestActivities } from '../upload/request-activities';
import { ChosenPeople } from './chosen-people';
import { HeldDocument } from './held-document';
import { PeopleChoosers } from './people-choosers';
import { PersonIntake } from './person-intake';
import { RequestDraft } from './request-draft';
import { sourceOptions, stepBeforeSource, type SourceOption } from './source-rules';

/** The ways by which a document gets onto the page. */
@Injectable()
export class DocumentSources {
  private readonly activities = inject(RequestActivities);
  private readonly choosers = inject(PeopleChoosers);
  private readonly draft = inject(RequestDraft);
  private readonly held = inject(HeldDocument);
  private readonly intake = inject(PersonIntake);
  private readonly modals = inject(DocumentChoosers);
  private readonly people = inject(ChosenPeople);
  private readonly phoneFiles = inject(FileSelectionModal);
  private readonly platform = inject(PlatformInfo);
  private readonly problems = inject(FileIntake);
  private readonly router = inject(Router);
  private readonly sheets = inject(ActionSheetController);
  private readonly texts = inject(TextService);

  /** In a browser the page has to open one of its file inputs. */
  readonly inputWanted = new Subject<'camera' | 'files'>();

  readonly chooseOptionsForUpload = oneAtATime(async () => {
    this.problems.closeRefusals();
    // These two locks came from a former file, and the next source may leave the person or the
    // admission open. The lock on the recipient field stays.
    this.people.lock({ disablePatientorRecipient: false, disablePatientAdmission: false });
    const options = sourceOptions(this.platform.platformValue, this.draft.enableDocumentManagement);
    const sheet = await this.sheets.create({
      mode: 'ios',
      htmlAttributes: { 'aria-label': this.texts.translate('TITLES.SELECT_DOCUMENT') },
      buttons: [
        ...options.map((option) => ({
          id: option.id,
          text: this.texts.translate(option.text),
          data: option,
        })),
        { id: 'action-cancel', text: this.texts.translate('BUTTONS.CANCEL'), role: 'cancel' },
      ],
    });
    // Asked for before the sheet is shown, so that a very quick tap can't close it before anyone
    // listens.
    const closing = sheet.onWillDismiss<SourceOption>();
    await sheet.present();
    const { data: chosen } = await closing;
    // Neither branch is awaited. This call is therefore over by the time the folder chooser is
    // answered, and `presentFilingCenterModal` can start it again. Cancelling gives no data and
    // ends here.
    if (chosen && 'source' in chosen) this.checkModalConditions(chosen.source);
    else if (chosen) void this.presentFilingCenterModal(chosen.folderType);
  });

  private checkModalConditions(source: FileSource): void {
    this.activities.track(ActivityNames.fileCooser, ActivityNames.fileChooserDes);
    const { documentType, enableMultiSite, siteCount } = this.draft;
    // Whoever the first files are for gets the others too, unless replaced in the form's field.
    const isAdding = this.held.galleryFile().length > 0;
    // While files are being added the step is empty: no person is asked for and no field gets
    // locked.
    const step = isAdding ? {} : stepBeforeSource(documentType, enableMultiSite, siteCount);
    const open = () => void this.selectFileFromType(source);
    // Has to come before the person chooser: once a patient is chosen, `lockBeforeSource` no
    // longer locks the recipient field.
    this.people.lockBeforeSource(step);
    // Nor is anybody chosen again after a file that was refused or removed.
    const isChosen = step.chooser && this.people.choices()[step.chooser];
    // With a person still to choose, `open` is handed over as the step that follows; otherwise the
    // files open at once.
    if (step.chooser && !isChosen) void this.choosers.chooseFromModal(step.chooser, open);
    else open();
  }

  private async selectFileFromType(source: FileSource): Promise<void> {
    if (!this.platform.isNative) {
      // A `Subject` replays nothing, so the page has to be subscribed before a source is tapped.
      this.inputWanted.next(source === AppConstants.docSourceCam ? 'camera' : 'files');
      return;
    }
    this.held.loadDocument(await this.phoneFiles.showMultiSelectFileUploadPopup(source));
  }

  private async presentFilingCenterModal(selectedFolderType: FolderType): Promise<void> {
    const { draft, people } = this;
    // Remembered before the wait, to tell afterwards whether the user is still on the same visit
    // to the page.
    const visit = latestNavigation(this.router)?.id;
    const result = await this.modals.chooseFile(draft.documentType, selectedFolderType);
    // A tapped notification and a sign-out close the chooser too, on their way to another page.
    if (visit !== latestNavigation(this.router)?.id) return;
    // Leaving the chooser without a file brings the sheet back, so another source can be picked.
    if (!result?.item) {
      await this.chooseOptionsForUpload();
      return;
    }
    const { item, selectedRecipients, alternateIndex, admission } = result;
    people.takeSites(result);
    // Runs even when the answer has no mapping, because the default folder must be cleared then
    // too.
    this.takeFolders(result.fcmMappingData);
    // The path is the item's folder with a slash in front, "forms" becoming "/forms", and it
    // replaces any `path` the item had.
    this.held.takeFolderFile({ ...item, path: `/${item.folder}` });
    this.intake.takeFromFilingCenter(selectedRecipients, alternateIndex, admission);
  }

  private takeFolders(mapping: Partial<FilingCenterResult['fcmMappingData']> = {}): void {
    const { draft } = this;
    // The site's folder wins over the one in the response, and an empty name counts as none.
    // Without either, the draft keeps the folder name it had.
    const name = mapping.folderBySite || mapping.responseData?.folder;
    if (name && draft.selectDocState) {
      // Only `name` changes; the copy keeps the id and the type of the document.
      draft.selectDocState = { folder: { ...draft.selectDocState.folder, name } };
    }
    // Not the former file's, which may be another site's.
    draft.defaultFilingCenterFolder = mapping.defaultFolderFromFilingCenter ?? '';
  }
}
