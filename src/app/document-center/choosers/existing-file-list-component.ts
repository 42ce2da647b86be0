/*
 * Lists the files of one folder, searches them on the server and closes the modal with the tapped
 * one. The inputs decide the source: `listing` turns `graphQLQuery` into one of three requests,
 * and `fillExtraField` completes the rows of all three for the `PagedList`. A search text goes
 * through `searchOperations` into the list, which calls back into `listing`. `pick` and `cancel`
 * end the modal under the same id, with `dismissed` telling the two apart.
 */
import { Component, OnInit, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Observable, map, of } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { FolderType } from '../../core/constants/enumerations';
import { FilingCenterFolderType } from '../../core/constants/search-bar';
import type { SiteFolder } from '../../core/graphql/graphql-requests';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { isBlank } from '../../core/helpers/blank';
import type { Id } from '../../core/helpers/ids';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Modals } from '../../core/ui/modals';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { SearchBarRecipientsComponent } from '../../shared-ui/search-bar-recipients/search-bar-recipients-component';
import { FileSizePipe } from '../files/file-size-pipe';
import { chooserIds } from './chooser-ids';
import type { DocumentFolderFilter, ExistingFileItem, FileListing } from './chooser.records';

type ListedFile = Omit<ExistingFileItem, 'fileType'>;

/**
 * A row as the document folder query returns it. `getDocumentsFromDocumentFolder` renames its
 * fields to those of a listed file and makes the size a number, so a `fileSize` of '2048' becomes
 * a `size` of 2048.
 */
interface FolderDocument {
  id: Id;
  documentName: string;
  fileSize: Id;
  fileType: string;
  createdOn: Id;
}

/** The files of one folder; closes with the one that is tapped. */
@Component({
  selector: 'app-existing-file-list',
  imports: [
    FileSizePipe,
    HeaderPlainComponent,
    IonContent,
    ListStateComponent,
    SearchBarRecipientsComponent,
  ],
  templateUrl: './existing-file-list-component.html',
  styleUrls: ['./chooser.scss', './existing-file-list-component.scss'],
})
export class ExistingFileListComponent implements OnInit {
  readonly graphQLQuery = input.required<FileListing>();
  readonly selectedFolderType = input.required<FolderType>();
  readonly payload = input<DocumentFolderFilter>();
  readonly fcmMappingData = input<SiteFolder>({});

  private readonly activities = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly graphql = inject(GraphqlService);
  private readonly modals = inject(Modals);
  private readonly user = inject(SharedService).userData();

  private readonly sessionId = this.user?.authenticationToken ?? '';

  protected readonly isDocumentFolder = computed(
    () => this.selectedFolderType() === FolderType.documentFolder,
  );
  /**
   * A mapped folder gives its own name as the title; an empty or missing one falls back to the
   * general key.
   */
  protected readonly title = computed(() =>
    this.isDocumentFolder()
      ? 'TITLES.SELECT_DOCUMENT'
      : this.fcmMappingData().folder || 'TITLES.CHOOSE_FILLING_CENTER',
  );
  /**
   * The query is the bare search text, and the page number is ignored: whatever `listing` gives is
   * reported as the last page.
   */
  protected readonly list = new PagedList<ExistingFileItem, string>({
    fetchPage: ({ query }) =>
      this.listing(query).pipe(
        map((files) => ({ rows: this.fillExtraField(files), isLast: true })),
      ),
    idOf: (item) => this.identifierOf(item),
  });

  /**
   * The first load waits for this hook because `listing` reads the required input `graphQLQuery`,
   * which Angular has not set yet while the constructor runs.
   */
  ngOnInit(): void {
    this.searchOperations('');
  }

  protected searchOperations(searchText: string): void {
    void this.list.load(searchText);
  }

  protected pick(item: ExistingFileItem): void {
    this.activities.trackActivity({
      type: ActivityNames.selectDocument,
      name: ActivityNames.selectDocument,
      des: {
        data: {
          displayName: this.user?.displayName,
          documentName: item.name,
          documentId: this.identifierOf(item),
          fromName: this.selectedFolderType(),
        },
        desConstant: ActivityNames.selectDocumentDes,
      },
    });
    // `dismissed: true` goes with a chosen file. The filing center goes by `item`, and treats an
    // answer without one as cancelled.
    void this.modals.close({ item, dismissed: true }, chooserIds.files);
  }

  protected cancel(): void {
    void this.modals.close({ dismissed: false }, chooserIds.files);
  }

  /**
   * Document folder rows carry a `fileId`. A row without one is known by its `folder`; because of
   * `??`, only null or undefined leads there.
   */
  protected identifierOf({ fileId, folder }: ExistingFileItem): Id {
    return fileId ?? folder;
  }

  private listing(searchKey: string): Observable<ListedFile[] | undefined> {
    // Checked before the folder, because this source is opened with an empty mapping and would
    // otherwise end in the empty list below.
    if (this.graphQLQuery() === 'documents') return this.getDocumentsFromDocumentFolder(searchKey);
    const { folder, siteRegistrationId: guid } = this.fcmMappingData();
    // Without a folder name there is nothing to ask the server for, so the list is empty and no
    // request goes out.
    if (isBlank(folder)) return of([]);
    if (this.graphQLQuery() === 'getTenantFilingCenterContent') {
      return this.graphql
        .folderFilingCenterContent<ListedFile>(folder, searchKey)
        .valueChanges.pipe(map(({ data }) => data.getTenantFilingCenterContent));
    }
    return this.graphql
      .siteTenantFilingCenterContent<ListedFile>({
        sessionId: this.sessionId,
        type: FilingCenterFolderType.INCOMING,
        folder,
        guid,
        searchKey,
        fromCrud: false,
      })
      .pipe(map(({ data }) => data.getSiteTenantFilingCenterContent));
  }

  /** Only the first page: a narrower search reaches the others. */
  private getDocumentsFromDocumentFolder(searchText: string): Observable<ListedFile[] | undefined> {
    const { siteIds = AppConstants.defaultSiteId, tagId } = this.payload() ?? {};
    return this.graphql
      .getFileList<FolderDocument>({
        sessionId: this.sessionId,
        limit: AppConstants.messageListLoadLimit,
        page: 1,
        searchText,
        siteIds: String(siteIds),
        tagId,
      })
      .pipe(
        map(({ data }) =>
          data.documents?.data?.map((document) => ({
            name: document.documentName,
            folder: '',
            size: Number(document.fileSize),
            type: document.fileType,
            addedOn: document.createdOn,
            fileId: document.id,
          })),
        ),
      );
  }

  /**
   * Missing data becomes an empty list rather than an error. `fileType` is derived from `type`
   * here, so that the three sources needn't each do it.
   */
  private fillExtraField(files: ListedFile[] | undefined): ExistingFileItem[] {
    return (files ?? []).map((file) => ({ ...file, fileType: this.common.getFileType(file.type) }));
  }
}
