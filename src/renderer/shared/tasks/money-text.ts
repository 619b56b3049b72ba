/** Building a formatter is slow, and a sort asks for thousands of texts. */
const moneyFormats = new Map<string, Intl.NumberFormat>()

/** `currency` is a code of three letters. A whole amount has no cents. */
export function moneyText(amount: number, currency: string): string {
  const format =
    moneyFormats.get(currency) ??
    new Intl.NumberFormat('en-US', { style: 'currency', currency, trailingZeroDisplay: 'stripIfInteger' })
  moneyFormats.set(currency, format)
  return format.format(amount)
}
