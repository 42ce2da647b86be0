import { environment } from '../../../../environments/environment';

interface GeocoderAnswer {
  status?: string;
  results?: { formatted_address?: string }[];
  plus_code?: { compound_code?: string };
}

/** The start of a visit waits for the address, which is only a nicety. */
const timeoutMs = 5000;

/** The street address of a position, or "". Not through the app's client: no token, no toast. */
export async function getAddressFromLatLong(
  latitude: number | undefined,
  longitude: number | undefined,
): Promise<string> {
  if (!latitude || !longitude || !environment.geocoderUrl) return '';
  const query = new URLSearchParams({
    latlng: `${latitude},${longitude}`,
    location_type: 'ROOFTOP',
    result_type: 'street_address',
    key: environment.mapAPIKey,
  });
  try {
    const response = await fetch(`${environment.geocoderUrl}?${query}`, {
      credentials: 'omit',
      signal: AbortSignal.timeout(timeoutMs),
    });
    const { status, results, plus_code } = (await response.json()) as GeocoderAnswer;
    if (status === 'OK') return results?.[0]?.formatted_address ?? '';
    return (status === 'ZERO_RESULTS' && plus_code?.compound_code) || '';
  } catch {
    return '';
  }
}
