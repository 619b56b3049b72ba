/** What this plugin reads and writes of a markdown tree. */
type MarkdownNode = {
  type: string
  value?: string
  children?: MarkdownNode[]
  data?: { hName: string }
}

const CALL_MOMENT = /\[(\d{1,2}:[0-5]\d(?::[0-5]\d)?)\]/

/** Turns call timestamps, such as [4:05], into `time` elements, except in links and code. */
export function remarkCallMoments() {
  return splitTexts
}

function splitTexts(parent: MarkdownNode): void {
  parent.children = parent.children?.flatMap((child) => {
    if (child.type === 'text') return splitMoments(child.value ?? '')
    if (child.type !== 'link' && child.type !== 'linkReference') splitTexts(child)
    return [child]
  })
}

/** Splits a text into alternating text and timestamp nodes. */
function splitMoments(text: string): MarkdownNode[] {
  return text.split(CALL_MOMENT).flatMap((value, at): MarkdownNode[] => {
    const piece = { type: 'text', value }
    if (at % 2 === 1) return [{ type: 'callMoment', data: { hName: 'time' }, children: [piece] }]
    return value ? [piece] : []
  })
}
