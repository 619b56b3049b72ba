export type CsvRows = readonly (readonly string[])[]

/** The most data rows that are shown. */
export const CSV_ROW_CAP = 500
/** Counting the rows of a longer text would hold up the page. */
const COUNT_MAX_LENGTH = 5_000_000

/** What is kept of a file: the header, the rows that are shown, and one more that tells whether it goes on. */
export async function readCsv(response: Response): Promise<{ rows: CsvRows; rowCount: number | null }> {
  const declaredLength = Number(response.headers.get('content-length'))
  const text = await response.text()
  return { rows: parseCsv(text, CSV_ROW_CAP + 2), rowCount: countCsvRowsWithinBound(text, declaredLength) }
}

/** Never fails: a quote may open in the middle of a field, and one that isn't closed takes the rest of the text. */
export function parseCsv(text: string, maxRows = Number.POSITIVE_INFINITY): CsvRows {
  const rows: string[][] = []
  let row: string[] = []
  let field = ''
  let isInQuotes = false
  let hasOpenedQuote = false

  function endField() {
    row.push(field)
    field = ''
  }
  function endRow() {
    endField()
    rows.push(row)
    row = []
    hasOpenedQuote = false
  }

  for (let at = 0; at < text.length && rows.length < maxRows; at++) {
    const character = text[at]
    if (isInQuotes) {
      if (character !== '"') field += character
      else if (text[at + 1] === '"') field += text[++at]
      else isInQuotes = false
    } else if (character === '"') {
      isInQuotes = true
      hasOpenedQuote = true
    } else if (character === ',') endField()
    else if (endsRow(text, at)) endRow()
    else if (character !== '\r') field += character
  }
  if (rows.length < maxRows && (field !== '' || row.length > 0 || hasOpenedQuote)) endRow()
  return rows
}

/** The rows of `parseCsv` below the header, without building them. */
export function countCsvDataRows(text: string): number {
  let records = 0
  let isInQuotes = false
  let isRecordOpen = false
  for (let at = 0; at < text.length; at++) {
    if (text[at] === '"') isInQuotes = !isInQuotes // A doubled quote closes and opens again.
    isRecordOpen = isInQuotes || !endsRow(text, at)
    if (!isRecordOpen) records++
  }
  return Math.max(0, records + Number(isRecordOpen) - 1)
}

function countCsvRowsWithinBound(text: string, declaredLength: number): number | null {
  return text.length > COUNT_MAX_LENGTH || declaredLength > COUNT_MAX_LENGTH ? null : countCsvDataRows(text)
}

/** Of a carriage return and a line feed, only the second ends the row. */
function endsRow(text: string, at: number): boolean {
  return text[at] === '\n' || (text[at] === '\r' && text[at + 1] !== '\n')
}
