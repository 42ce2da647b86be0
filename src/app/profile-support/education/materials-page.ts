/*
 * Lists the education materials shared with the user, with a search that outlives the page. The
 * search text lives in a signal for the search bar and in persistent storage for the next visit,
 * and one method sets the signal and loads the list so that both agree. Rows come page by page
 * from the server with a label added for display. Choosing one opens its PDF outside the app on a
 * native platform and in a viewer modal elsewhere.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Observable, map } from 'rxjs';
import { environment } from '../../../environments/environment';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { ServerPaths } from '../../core/constants/server-paths';
import { storageKeys } from '../../core/constants/storage-keys';
import { InAppBrowser } from '../../core/device/in-app-browser';
import { PlatformInfo } from '../../core/device/platform-info';
import { isBlank } from '../../core/helpers/blank';
import { HttpService } from '../../core/http/http-service';
import { PersistentService } from '../../core/storage/persistent-service';
import { CommonService } from '../../core/ui/common-service';
import { ActionButtonComponent } from '../../shared-ui/action-button/action-button-component';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { ListOrGridComponent } from '../../shared-ui/list-or-grid/list-or-grid-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { SearchBarComponent } from '../../shared-ui/search-bar/search-bar-component';
import { Viewers } from '../../shared-ui/viewers/viewers';
import { injectNewChatButton } from '../shared/new-chat-button';
import { injectPageUser } from '../shared/page-user';
import type { EducationMaterial } from './education.records';

/**
 * The server's record plus the label added to it in getEduMaterials.
 */
type MaterialRow = EducationMaterial & { displayLabel: string };

const searchKey = storageKeys.searchTextEducationMaterials;

/**
 * Built from the sharing's id, not the materialId. Tenant 7 and id 42 give a path ending in
 * education-materials/7/42-education-material.pdf.
 */
function pdfUrl({ tenantId, id }: EducationMaterial): string {
  const folder = `${environment.apiServer}${ServerPaths.writableFilePath}education-materials`;
  return `${folder}/${tenantId}/${id}-education-material.pdf`;
}

/** What the care team has shared with the user to read. */
@Component({
  selector: 'app-materials',
  imports: [
    ActionButtonComponent,
    FooterComponent,
    HeaderComponent,
    IonContent,
    ListOrGridComponent,
    SearchBarComponent,
  ],
  template: `
    <app-header headerTitle="MENU.EDUCATION_CENTER" />
    <div class="filters">
      <app-search-bar
        [searchText]="searchText()"
        (seachAction)="searchMaterials($event.text)"
        (closeSearch)="loadMaterials()"
      />
    </div>
    <ion-content>
      <app-list-or-grid
        subHead="TITLES.EDUCATION_MATERIALS"
        [list]="eduMaterials"
        [extraData]="extraData()"
        (itemBtnClick)="selectAction($event.item)"
      />
    </ion-content>
    <app-action-button [button]="button" />
    <app-footer backButtonLink="home" />
  `,
  styleUrl: '../../../theme/list-page.scss',
})
export class MaterialsPage {
  private readonly activity = inject(ActivityService);
  private readonly browser = inject(InAppBrowser);
  private readonly common = inject(CommonService);
  private readonly http = inject(HttpService);
  private readonly persistent = inject(PersistentService);
  private readonly platform = inject(PlatformInfo);
  private readonly user = injectPageUser();
  private readonly viewers = inject(Viewers);

  protected readonly button = injectNewChatButton();
  protected readonly searchText = signal('');
  /**
   * Rows are identified by the sharing's id, so one material shared twice counts as two rows.
   */
  protected readonly eduMaterials = new PagedList<MaterialRow, string>({
    idOf: ({ id }) => id,
    pageSize: AppConstants.defaultLimit + 10,
    // Only the query and the page number are passed on; the page size above is not part of the
    // request.
    fetchPage: ({ query, page }) => this.getEduMaterials(query, page),
  });
  protected readonly extraData = computed(() => ({
    image: 'icon/forms/form-grid.png',
    type: AppConstants.materials,
    trackBy: 'id',
    search: { text: this.searchText() },
  }));

  /**
   * A search still on the page wins over the stored one, and with neither the whole list is
   * loaded. A new page with "diet" in storage thus loads "diet" and reports a filter. The report
   * must follow show, because it reads the signal that show sets.
   */
  ionViewWillEnter(): void {
    const stored = this.persistent.getPersistentData<{ searchText?: string }>(searchKey);
    this.show(this.searchText() || stored?.searchText || '');
    this.common.notifySearchFilterApplied(!!this.searchText());
  }

  /**
   * A blank search means clearing, so it takes the same way as closing the search bar and leaves
   * nothing in storage. Both branches are logged, with the keyword as it was typed.
   */
  protected searchMaterials(keyWord: string): void {
    if (isBlank(keyWord)) {
      this.loadMaterials();
    } else {
      this.persistent.setPersistentData(searchKey, { searchText: keyWord });
      this.show(keyWord);
    }
    this.track(ActivityNames.searchEducationMaterial, ActivityNames.searchEducationMaterialDes, {
      keyWord,
    });
  }

  /**
   * The stored text has to go as well, or the next new page would bring the old search back.
   */
  protected loadMaterials(): void {
    this.persistent.removePersistentData(searchKey);
    this.common.notifySearchFilterApplied(false);
    this.show('');
  }

  /**
   * Takes the plain record, since the display label plays no part in opening or logging.
   */
  protected selectAction(material: EducationMaterial): void {
    const { materialName, materialId: id, fromName } = material;
    const url = pdfUrl(material);
    // The branches differ only in who shows the PDF; the address is the same, and the view is
    // logged after either. In the viewer the same address serves for display and download.
    if (this.platform.isNative) {
      this.browser.openOutside(url);
    } else {
      const type = AppConstants.documentTypes.pdf;
      // The id given to the viewer is the materialId, unlike the sharing's id inside the address.
      const props = { url, downloadUrl: url, type, name: materialName, id };
      void this.viewers.presentAdvancedViewerModal(props);
    }
    // The log data takes strings only, so a missing sender becomes an empty one.
    this.track(ActivityNames.viewEducationMaterial, ActivityNames.viewEducationMaterialDes, {
      materialName,
      fromName: fromName ?? '',
    });
  }

  /**
   * The one place where the signal is set. Going round it would leave the search bar showing a
   * text other than the one the rows were loaded for.
   */
  private show(searchText: string): void {
    this.searchText.set(searchText);
    void this.eduMaterials.load(searchText);
  }

  /**
   * Reads the user at each call, so a later page is asked for with the user current at that time.
   * A null reply becomes an empty list, which keeps the mapping from failing.
   */
  private getEduMaterials(searchKeyword: string, pageCount: number): Observable<MaterialRow[]> {
    const { userId: toId, tenantId } = this.user();
    return this.http
      .doGet<EducationMaterial[] | null>({
        endpoint: ApiEndpoints.getEduMaterials,
        extraParams: { toId, tenantId, searchKeyword, pageCount, includeTenants: 1 },
        loader: false,
      })
      .pipe(map((rows) => (rows ?? []).map((row) => ({ ...row, displayLabel: row.materialName }))));
  }

  /**
   * The display name goes into each entry; the caller's data is spread after it and would win if
   * it used the same key.
   */
  private track(name: string, desConstant: string, data: Record<string, string>): void {
    this.activity.trackActivity({
      type: ActivityNames.educationMaterial,
      name,
      des: { data: { displayName: this.user().displayName, ...data }, desConstant },
    });
  }
}
