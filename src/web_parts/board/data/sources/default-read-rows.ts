/** How many rows a source reads when nobody says: those that rank their rows. The others read all of them. */
export const SOURCE_DEFAULT_READ_ROWS: ReadonlyMap<string, number> = new Map([
  ['klaviyo.performance', 50],
  ['shopify.product_sales', 50],
  ['shopify.customer_spend', 50],
])
