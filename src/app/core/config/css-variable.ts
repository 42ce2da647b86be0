import { AppIdentity } from './app-identity';

/** A colour or size of the brand's theme, "" when it isn't set. */
export function getCssVariable(name: string): string {
  const themed = document.getElementById(AppIdentity.theme) ?? document.documentElement;
  return getComputedStyle(themed).getPropertyValue(name).trim();
}
