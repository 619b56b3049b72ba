const LINE_LENGTH = 80

/** The fax codes of a run of no pixels and of one pixel. Longer runs are written as several, which is valid if wasteful. */
const WHITE = { none: '00110101', one: '000111' }
const BLACK = { none: '0000110111', one: '010' }

/** `drawing` is PDF page content, such as a `barChart`. */
type PdfPage = { readonly title: string; readonly text: string; readonly drawing?: string }

/** In points, from the page's bottom left corner. */
type Area = { readonly x: number; readonly y: number; readonly width: number; readonly height: number }

export function writePdf(pages: readonly PdfPage[], { width, height } = { width: 595, height: 842 }): Buffer {
  const pageObjects = pages.flatMap(({ title, text, drawing = '' }, index) => {
    const lines = text.match(new RegExp(`\\S.{0,${LINE_LENGTH}}(?=\\s|$)`, 'g')) ?? []
    const body = lines.map((line) => `${pdfText(line)} '`).join(' ')
    const content = `BT /F 20 Tf 64 ${height - 96} Td ${pdfText(title)} Tj /F 11 Tf 18 TL T* ${body} ET ${drawing}`
    return [
      `<< /Type /Page /Parent 2 0 R /Contents ${5 + index * 2} 0 R /Resources << /Font << /F 3 0 R >> >> >>`,
      `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    ]
  })
  const kids = pages.map((_, index) => `${4 + index * 2} 0 R`).join(' ')
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${kids}] /Count ${pages.length} /MediaBox [0 0 ${width} ${height}] >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>',
    ...pageObjects,
  ]
  let pdf = '%PDF-1.4\n'
  let offsets = '0000000000 65535 f \n'
  for (const [index, object] of objects.entries()) {
    offsets += `${String(pdf.length).padStart(10, '0')} 00000 n \n`
    pdf += `${index + 1} 0 obj\n${object}\nendobj\n`
  }
  const size = objects.length + 1
  const end = `xref\n0 ${size}\n${offsets}trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${pdf.length}\n%%EOF\n`
  return Buffer.from(pdf + end, 'latin1')
}

const pdfText = (text: string) => `(${text.replace(/[\\()]/g, '\\$&').replace(/[^ -ÿ]/g, '?')})`

export function barChart(labels: readonly string[], values: readonly number[], { x, y, width, height }: Area): string {
  const step = width / values.length
  const textAt = (text: string, left: number, bottom: number) =>
    `0.2 g BT /F 9 Tf ${left.toFixed(1)} ${bottom.toFixed(1)} Td ${pdfText(text)} Tj ET`
  const bars = values.map((value, index) => {
    const left = x + step * (index + 0.2)
    const tall = (value / Math.max(...values)) * height
    const bar = `0.3 0.55 0.45 rg ${[left, y, step * 0.6, tall].map((points) => points.toFixed(1)).join(' ')} re f`
    return `${bar} ${textAt(`${value}`, left, y + tall + 5)} ${textAt(labels[index] ?? '', left, y - 14)}`
  })
  return `${bars.join(' ')} 0.6 G ${x} ${y} m ${x + width} ${y} l S`
}

/** A black-and-white picture, compressed as scanners and fax machines do it, which a viewer needs a decoder for. */
export function scannedPicture(columns: number, rows: number, area: Area, isBlack: (x: number, y: number) => boolean) {
  let bits = ''
  for (let y = 0; y < rows; y++) {
    // A row begins with a white run, and the colours take turns.
    let due = WHITE
    for (let x = 0; x < columns; x++) {
      const colour = isBlack(x, y) ? BLACK : WHITE
      bits += colour === due ? colour.one : due.none + colour.one
      due = colour === WHITE ? BLACK : WHITE
    }
  }
  const bytes = Buffer.from((bits.match(/.{1,8}/g) ?? []).map((byte) => Number.parseInt(byte.padEnd(8, '0'), 2)))
  const filters = `/F [/AHx /CCF] /DP [null << /K 0 /Columns ${columns} /Rows ${rows} >>]`
  const picture = `BI /W ${columns} /H ${rows} /BPC 1 /CS /G ${filters} ID ${bytes.toString('hex')}> EI`
  return `q ${area.width} 0 0 ${area.height} ${area.x} ${area.y} cm ${picture} Q`
}
