/*
 * Shows a tile for each worklist and refreshes the counts whenever the page is entered. The counts
 * are read from a signal of `SharedService`, so the tiles follow it without waiting for the
 * request made here.
 */
import { Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { DocumentCounter } from '../../core/inbox/document-counter';
import { SharedDateFilter } from '../../core/state/shared-date-filter';
import { SharedService } from '../../core/state/shared-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { NewRequestButtonComponent } from './new-request-button-component';

/** The ways into the three worklists, with their counts. */
@Component({
  selector: 'app-documents',
  imports: [
    FooterComponent,
    HeaderComponent,
    IonContent,
    NewRequestButtonComponent,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './documents-page.html',
  styleUrl: './documents-page.scss',
})
export class DocumentsPage {
  private readonly counter = inject(DocumentCounter);
  private readonly dateFilter = inject(SharedDateFilter);
  private readonly shared = inject(SharedService);

  /**
   * Until counts exist, each `count` is undefined rather than 0, and the tiles are there all the
   * same.
   */
  protected readonly tiles = computed(() => {
    const counts = this.shared.documentCount();
    return [
      { name: 'pending', label: 'LABELS.PENDING_DOCUMENTS', count: counts?.totalPendingCount },
      { name: 'completed', label: 'LABELS.COMPLETED_DOCUMENTS', count: counts?.totalSignedCount },
      { name: 'archived', label: 'LABELS.ARCHIVED_DOCUMENTS', count: counts?.totalArchiveCount },
    ];
  });

  /**
   * Ionic can keep a page alive while another covers it, so work for each visit belongs here and
   * not in the constructor.
   */
  ionViewWillEnter(): void {
    // The flag is lowered once it is handled; otherwise each later visit would reset the user's
    // date filter again.
    if (this.shared.branchSwitched()) {
      this.dateFilter.resetSelectedDateFilterData();
      this.shared.branchSwitched.set(false);
    }
    // The loader is asked for only while there are no counts to show; later refreshes leave the
    // old ones in view.
    this.counter.getDocumentsDetailedCounts({ loader: !this.shared.documentCount() });
  }
}
