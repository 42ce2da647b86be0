import { InjectionToken, Injector, Type, inject, signal } from '@angular/core';

/** Fetches an area's code and names the class in it. `shell/area-providers.ts` has them all. */
export type AreaLoader<T> = () => Promise<Type<T>>;

export function areaToken<T>(description: string): InjectionToken<AreaLoader<T>> {
  return new InjectionToken<AreaLoader<T>>(description);
}

/** A service of an area as code sees it that must not import the area. Make it where `inject` works. */
export class LazyArea<T> {
  private readonly injector = inject(Injector);
  private readonly service = signal<T | undefined>(undefined);
  private loading?: Promise<T>;

  /** The service, once its code has arrived. */
  readonly loaded = this.service.asReadonly();

  constructor(private readonly token: InjectionToken<AreaLoader<T>>) {}

  /**
   * Calls wait for the code and keep their order. It rejects when the code did not arrive, and the
   * next call asks for it again.
   */
  async call<R>(use: (service: T) => R): Promise<Awaited<R>> {
    this.loading ??= this.load();
    return await use(await this.loading);
  }

  private async load(): Promise<T> {
    const loader = this.injector.get(this.token);
    try {
      const service = this.injector.get(await loader());
      this.service.set(service);
      return service;
    } catch (error) {
      this.loading = undefined;
      throw error;
    }
  }
}
