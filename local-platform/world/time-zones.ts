/** The common zones of the US come first: an app takes the first whose clocks agree with its own. */
export const timeZones = [
  { city: 'America/New_York', name: 'Eastern Time' },
  { city: 'America/Chicago', name: 'Central Time' },
  { city: 'America/Denver', name: 'Mountain Time' },
  { city: 'America/Los_Angeles', name: 'Pacific Time' },
  { city: 'America/Phoenix', name: 'Arizona Time' },
  { city: 'America/Anchorage', name: 'Alaska Time' },
  { city: 'Pacific/Honolulu', name: 'Hawaii Time' },
  { city: 'America/Puerto_Rico', name: 'Atlantic Time' },
  { city: 'Europe/London', name: 'London Time' },
  { city: 'Asia/Kolkata', name: 'India Time' },
  { city: 'Australia/Sydney', name: 'Sydney Time' },
];

export function zoneName(zone: string): string {
  return timeZones.find(({ city }) => city === zone)?.name ?? zone;
}
