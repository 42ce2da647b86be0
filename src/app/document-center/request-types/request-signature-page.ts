/*
 * Lists the request types, narrows them by a search term and carries the chosen one to the next
 * page. Entering the page loads or refreshes `loadedRequestTypes`; `requestTypes` is derived from
 * its rows and from `searchTerm`, so a change to either updates the list without another query. A
 * choice leaves through the router state.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { map } from 'rxjs';
import { RoutePaths } from '../../core/constants/route-paths';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { readRows, withTexts } from '../../core/http/read-rows';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import type { SelectDocumentState, SignatureRequestType } from '../records';

/** The first step of a new request: which kind of document is it? */
@Component({
  selector: 'app-request-signature',
  imports: [FooterComponent, HeaderComponent, IonContent, ListStateComponent, TranslatePipe],
  templateUrl: './request-signature-page.html',
  styleUrl: './request-signature-page.scss',
})
export class RequestSignaturePage {
  private readonly graphql = inject(GraphqlService);
  private readonly router = inject(Router);

  /**
   * The query's rows count as the one and last page, so the search below runs over the whole
   * answer.
   */
  protected readonly loadedRequestTypes = new PagedList<SignatureRequestType>({
    fetchPage: () =>
      this.graphql.signatureRequestTypesDisplay<SignatureRequestType>().valueChanges.pipe(
        map(({ data }) =>
          readRows(data.signatureRequestTypesDisplay, (type) => withTexts(type, 'name')),
        ),
        map((rows) => ({ rows, isLast: true })),
      ),
    idOf: ({ id }) => id,
  });
  protected readonly searchTerm = signal('');
  /**
   * An empty term keeps every row, and case is ignored: "CON" finds "Consent".
   */
  protected readonly requestTypes = computed(() => {
    const term = this.searchTerm().toLowerCase();
    return this.loadedRequestTypes.rows().filter(({ name }) => name.toLowerCase().includes(term));
  });

  /**
   * Ionic calls this on each entry, also when the user comes back to a page that was kept alive
   * and is not constructed again.
   */
  ionViewWillEnter(): void {
    void this.getSignatureRequestTypes();
  }

  /**
   * `name` is the folder that existing files are offered from, not the name of the type.
   */
  protected chooseItem(doctype: SignatureRequestType): void {
    const state: SelectDocumentState = {
      folder: { id: doctype.id, name: doctype.toFilingCenter, doctype },
    };
    void this.router.navigate([RoutePaths.documentCenter, 'select-document'], { state });
  }

  private getSignatureRequestTypes(): Promise<boolean> {
    const list = this.loadedRequestTypes;
    return list.status() === 'idle' ? list.load() : list.refresh();
  }
}
