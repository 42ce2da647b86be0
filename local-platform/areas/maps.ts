/*
 * Plays the map script and the address lookup of Google Maps without a network. The script defines
 * `google.maps` with a map drawn from CSS gradients and a marker that sits in the middle of its
 * map; centre, zoom and type can be read from the element's `data-map`. The lookup makes up an
 * address from the coordinates alone, so the same place gives the same answer.
 */
import type { Area } from '../area';
import { outsideScript } from '../server/outside-script';
import type { Call } from '../server/route';

/** Draws the same few streets everywhere. */
const script = `(() => {
  class Map {
    constructor(place, { center, zoom, mapTypeId }) {
      const street = (angle, at) => 'linear-gradient(' + angle + 'deg, transparent ' + at +
        '%, #fff ' + at + '% ' + (at + 2) + '%, transparent ' + (at + 2) + '%)';
      place.style.position = 'relative';
      place.style.background = [street(80, 30), street(95, 62), street(8, 44), street(170, 76)]
        .join(', ') + ', #dfe8e0';
      place.dataset.map = [center.lat, center.lng, zoom, mapTypeId].join(' ');
      this.place = place;
    }
  }
  class Marker {
    constructor({ position, map }) {
      const pin = document.createElement('div');
      pin.title = position.lat + ', ' + position.lng;
      pin.style.cssText = 'position: absolute; left: calc(50% - 14px); top: calc(50% - 34px);' +
        'width: 12px; height: 12px; border: 8px solid #b3261e; border-radius: 50% 50% 50% 0;' +
        'background: #fff; transform: rotate(-45deg)';
      map.place.append(pin);
    }
  }
  window.google = { maps: { Map, Marker } };
})();
`;

/** Larkfield has streets; the rest of the world has only codes. */
function geocode({ query }: Call) {
  const [lat, lng] = (query['latlng'] ?? '').split(',').map(Number);
  // A missing or malformed half turns the sum into NaN, so one test covers both numbers.
  if (!query['key'] || !Number.isFinite(lat + lng))
    return { status: 'REQUEST_DENIED', results: [] };
  // Accepts half a degree around 40.7, -74: a longitude of -74.3 is 0.3 away and passes.
  if (Math.abs(lat - 40.7) > 0.5 || Math.abs(lng + 74) > 0.5) {
    const compound_code = `${lat.toFixed(2)}+${lng.toFixed(2)} Open Country`;
    return { status: 'ZERO_RESULTS', results: [], plus_code: { compound_code } };
  }
  // Latitude 40.7128 gives 407128 and so house 28. A remainder of 0, as for 40.71, becomes 100.
  const house = Math.round(lat * 10_000) % 100 || 100;
  return { status: 'OK', results: [{ formatted_address: `${house} Alder Lane, Larkfield, NY` }] };
}

export const maps: Area = {
  routes: [
    outsideScript('maps', 'maps/api/js', script),
    {
      method: 'GET',
      server: 'maps',
      endpoint: 'maps/api/geocode/json',
      open: true,
      answer: geocode,
    },
  ],
};
