import { environment } from '../../../environments/environment';
import { AppConstants } from '../../core/constants/app-constants';
import { CountryList, CountryRow } from '../../core/constants/country-list';

/** What the app hands on has its code in lower case, as phone fields and flags want it. */
const countries: readonly CountryRow[] = CountryList.map((row) => ({
  ...row,
  code: row.code.toLowerCase(),
}));

/** The country of a stored phone number; several share a dial code, so the ISO code goes first. */
export function findCountry(
  dialCode: string | null | undefined,
  isoCode?: string | null,
  defaultCode = environment.defaultCountryFlag,
): CountryRow | undefined {
  const byCode = (code: string) => countries.find((row) => row.code === code.toLowerCase());
  return (
    (isoCode && byCode(isoCode)) ||
    (dialCode !== AppConstants.defaultCountryId &&
      countries.find((row) => row.dialCode === dialCode)) ||
    byCode(defaultCode)
  );
}

export function searchCountries(text: string): readonly CountryRow[] {
  const searched = text.toLowerCase();
  return countries.filter(({ name }) => name.toLowerCase().includes(searched));
}
