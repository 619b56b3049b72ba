/** At most `max` UTF-16 units, as servers and text fields count them. An emoji at the cut goes whole. */
export const cutText = (text: string, max: number) => text.slice(0, max).replace(/[\uD800-\uDBFF]$/, '')
