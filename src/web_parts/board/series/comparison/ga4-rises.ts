/** The Google Analytics metrics whose rise is good news. The change of any other has no tone. */
export const GA4_HIGHER_IS_BETTER: ReadonlySet<string> = new Set([
  'activeUsers',
  'conversions',
  'ecommercePurchases',
  'engagedSessions',
  'itemsPurchased',
  'keyEvents',
  'newUsers',
  'purchaseRevenue',
  'screenPageViews',
  'sessions',
  'totalRevenue',
  'totalUsers',
])
