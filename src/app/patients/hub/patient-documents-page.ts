/*
 * Lists and searches one patient's documents and opens them in a viewer. A new route id starts a
 * load with an empty search, while a later search changes only the text and keeps the patient id
 * from the list's query. `PagedList` holds the query and the rows, from which the page computes
 * what it displays; the patient's record is loaded separately.
 */
import { Component, DestroyRef, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { map } from 'rxjs';
import { FileSource } from '../../core/constants/app-constants';
import { FileActions } from '../../core/files/file-actions';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { Viewers } from '../../shared-ui/viewers/viewers';
import { FactListComponent } from '../../shared-ui/fact-list/fact-list-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { PatientHeadingComponent } from '../shared/patient-heading-component';
import { SearchRowComponent } from '../shared/search-row-component';
import { HubClient, PatientDocumentRow } from './hub-client';
import { documentFacts, modifiedDay } from './patient-facts';
import { loadPatientDetailsData, routePatientId } from './route-patient';

/** The newest documents that the document store keeps for a patient. */
@Component({
  selector: 'app-patient-documents',
  imports: [
    FactListComponent,
    FooterComponent,
    HeaderComponent,
    IonContent,
    ListStateComponent,
    LoadFailureComponent,
    PatientHeadingComponent,
    SearchRowComponent,
    TranslatePipe,
  ],
  templateUrl: './patient-documents-page.html',
  styleUrl: './patient-documents-page.scss',
})
export class PatientDocumentsPage {
  private readonly files = inject(FileActions);
  private readonly hub = inject(HubClient);
  private readonly viewers = inject(Viewers);

  protected readonly patient = loadPatientDetailsData();
  protected readonly isSearch = signal(false);
  protected readonly list = new PagedList<
    PatientDocumentRow,
    { patientId: number; searchText: string }
  >({
    idOf: ({ id }) => id,
    // The search takes no page number, so its one answer is marked as the last page.
    fetchPage: ({ query }) =>
      this.hub
        .searchDocuments(query.patientId, query.searchText)
        .pipe(map((rows) => ({ rows, isLast: true }))),
  });
  protected readonly searchText = computed(() => this.list.query()?.searchText ?? '');
  /**
   * Day and facts are worked out when the rows change, not again at each rendering.
   */
  protected readonly documentsData = computed(() =>
    this.list.rows().map((row) => ({ row, day: modifiedDay(row), facts: documentFacts(row) })),
  );

  /**
   * `routePatientId` and `takeUntilDestroyed` without an argument both need an injection context,
   * which the constructor has. The first id comes synchronously from the route's snapshot, so
   * loading starts at once, and a repeated id doesn't load again.
   */
  constructor() {
    routePatientId()
      .pipe(takeUntilDestroyed())
      .subscribe((patientId) => void this.list.load({ patientId, searchText: '' }));
    inject(DestroyRef).onDestroy(() => this.list.clear());
  }

  protected searchData(searchText: string): void {
    // The assertion rests on the load that the constructor has started with a patient id;
    // spreading that query keeps the id.
    void this.list.refresh({ ...this.list.query()!, searchText });
  }

  /**
   * The `url` goes without its type, so "/files/7?type=pdf" becomes "/files/7", while the last
   * argument passes the address unchanged.
   */
  protected readonly viewDocument = oneAtATime(({ docFileUrl }: PatientDocumentRow) =>
    this.files.presentDocument(
      { url: docFileUrl.replace('?type=pdf', ''), source: FileSource.CMIS },
      (viewer) => this.viewers.presentAdvancedViewerModal(viewer),
      docFileUrl,
    ),
  );
}
