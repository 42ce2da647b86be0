/** On the phone from its location service, else from the browser. Rejects when either gives none. */
export async function currentPosition(): Promise<{ latitude: number; longitude: number }> {
  const { Geolocation } = await import('@capacitor/geolocation');
  const { coords } = await Geolocation.getCurrentPosition({
    enableHighAccuracy: true,
    timeout: 10_000,
  });
  return coords;
}
