import { Component, computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { firstValueFrom } from 'rxjs';
import { RoutePaths } from '../../core/constants/route-paths';
import { GraphqlService } from '../../core/graphql/graphql-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { SkeletonLoaderComponent } from '../../shared-ui/skeleton-loader/skeleton-loader-component';
import type { SelectDocumentState, SignatureRequestType } from '../records';

/** The first step of a new request: which kind of document is it? */
@Component({
  selector: 'app-request-signature',
  imports: [
    FooterComponent,
    HeaderComponent,
    IonContent,
    LoadFailureComponent,
    SkeletonLoaderComponent,
    TranslatePipe,
  ],
  templateUrl: './request-signature-page.html',
  styleUrl: './request-signature-page.scss',
})
export class RequestSignaturePage {
  private readonly graphql = inject(GraphqlService);
  private readonly router = inject(Router);

  /** Unset until the first answer. */
  protected readonly loadedRequestTypes = signal<SignatureRequestType[] | undefined>(undefined);
  protected readonly hasFailed = signal(false);
  protected readonly searchTerm = signal('');
  protected readonly requestTypes = computed(() => {
    const term = this.searchTerm().toLowerCase();
    return this.loadedRequestTypes()?.filter(({ name }) => name.toLowerCase().includes(term));
  });

  ionViewWillEnter(): void {
    void this.getSignatureRequestTypes();
  }

  protected chooseItem(doctype: SignatureRequestType): void {
    const state: SelectDocumentState = {
      folder: { id: doctype.id, name: doctype.toFilingCenter, doctype },
    };
    void this.router.navigate([RoutePaths.documentCenter, 'select-document'], { state });
  }

  protected async getSignatureRequestTypes(): Promise<void> {
    this.hasFailed.set(false);
    const query = this.graphql.signatureRequestTypesDisplay<SignatureRequestType>();
    const answer = await firstValueFrom(query.valueChanges).catch(() => undefined);
    if (answer) this.loadedRequestTypes.set(answer.data.signatureRequestTypesDisplay ?? []);
    else this.hasFailed.set(true);
  }
}
