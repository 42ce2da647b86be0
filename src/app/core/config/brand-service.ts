import { DOCUMENT, Service, computed, inject, signal } from '@angular/core';
import { environment } from '../../../environments/environment';
import { StartConstants, BrandedApp } from '../constants/start-constants';
import { storageKeys } from '../constants/storage-keys';
import { parseJsonDeep } from '../helpers/json';
import { Organization, Organizations } from './organizations';

const { config: organizations } = Organizations;

/** Whose app this is to the user: the organisation chosen at sign-in and the host's own brand. */
@Service()
export class BrandService {
  private readonly document = inject(DOCUMENT);
  private readonly chosen = signal<Organization>(organizations['default']);
  private readonly hostBrand = signal<BrandedApp | undefined>(undefined);

  readonly organization = this.chosen.asReadonly();
  readonly appTheme = computed(() => this.chosen().theme);
  readonly brandConfig = this.hostBrand.asReadonly();

  constructor() {
    this.setTheme();
  }

  /** What was chosen on this device before; what no longer exists gives way to the default. */
  setTheme(): void {
    this.chosen.set(find(localStorage.getItem(storageKeys.organization)));
    this.hostBrand.set(
      parseJsonDeep<BrandedApp>(localStorage.getItem(storageKeys.brandConfig)) || undefined,
    );
  }

  /** An alias that names no organisation chooses the default one. */
  chooseOrganization(alias: string | null | undefined): void {
    const organization = find(alias);
    localStorage.setItem(storageKeys.organization, organization.alias);
    this.chosen.set(organization);
  }

  /** Dresses the window for the host name under which the app was opened. */
  setBrandedConfig(brands = StartConstants.brandedApps, host = location.hostname): void {
    const brand = Object.hasOwn(brands, host) ? brands[host] : undefined;
    this.hostBrand.set(brand);
    if (!brand) {
      localStorage.removeItem(storageKeys.brandConfig);
      return;
    }
    localStorage.setItem(storageKeys.brandConfig, JSON.stringify(brand));
    this.document.title = brand.title;
    const icon = this.document.getElementById('favicon');
    const assets = environment.assetUrl.replace('/c/', '/a/');
    icon?.setAttribute('href', `${assets}${brand.tenantId}/img/favicon.ico`);
    icon?.removeAttribute('type');
  }
}

function find(alias: string | null | undefined): Organization {
  return organizations[alias && Object.hasOwn(organizations, alias) ? alias : 'default'];
}
