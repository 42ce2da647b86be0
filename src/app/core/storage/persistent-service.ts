import { Service } from '@angular/core';
import { storageKeys } from '../constants/storage-keys';
import { isBlank, isPlainObject } from '../helpers/blank';
import { parseJsonDeep } from '../helpers/json';
import { getStorageItem, setStorageItem } from './web-storage';

/** Remembers what the user last searched and filtered, list by list. */
@Service()
export class PersistentService {
  /** Starts from what this session sees, so a virtual session keeps its own entries and no other's. */
  setPersistentData(key: string, value: unknown): void {
    this.write({ ...this.read(), [key]: value });
  }

  getPersistentData<T = unknown>(key: string): T | null {
    const value = this.read()[key];
    return isBlank(value) ? null : (value as T);
  }

  removePersistentData(key: string): void {
    const { [key]: value, ...others } = this.read();
    if (value) {
      this.write(others);
    }
  }

  private read(): Record<string, unknown> {
    const map = parseJsonDeep(getStorageItem(storageKeys.persistentData));
    return isPlainObject(map) ? map : {};
  }

  private write(map: Record<string, unknown>): void {
    setStorageItem({ key: storageKeys.persistentData, value: JSON.stringify(map) });
  }
}
