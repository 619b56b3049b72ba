/** The tabs that flip a trend between Google Analytics' figures. */
export const GA4_TREND_SWITCH = [
  { measure: 'sessions', label: 'Sessions' },
  { measure: 'eventCount', label: 'Events' },
  { measure: 'totalUsers', label: 'Users' },
] as const
