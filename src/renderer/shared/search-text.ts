/** The marks of Indian and south-east Asian scripts are vowels. In Hindi, some dots are often left out or swapped. */
const ACCENTS = /(?![\u0903-\u093b\u093d-\u109f\u1780-\u17ff])\p{M}/gu

/** What people type for letters that Unicode doesn't take apart. */
const TYPED_AS: Readonly<Record<string, string>> = {
  æ: 'ae',
  đ: 'd',
  ð: 'd',
  ə: 'e',
  ħ: 'h',
  ı: 'i',
  ł: 'l',
  ø: 'o',
  œ: 'oe',
  ß: 'ss',
  þ: 'th',
  '’': "'",
}

/** Normalizes text for searching: no case, accents or surrounding spaces. */
export const searchKey = (text: string) =>
  text
    .normalize('NFKD')
    .replace(ACCENTS, '')
    .toLowerCase()
    .replace(/[æđðəħıłøœßþ’]/g, (letter) => TYPED_AS[letter] ?? letter)
    .trim()

/**
 * The same text for all spellings of a name, but for its accents, which count. A Mac may store "é" in a file's name as
 * two characters.
 */
export const plainName = (name: string) => name.normalize().toLowerCase()

/** An empty key matches everything. */
export const matches = (key: string, label: string) => searchKey(label).includes(key)
