/** The texts of the knowledge search's answer and its sources, and of undoing an agent's filing. */

const SOURCE_KIND_LABELS = new Map([
  ['file', 'Uploaded file'],
  ['link', 'Pasted link'],
  ['text', 'Pasted text'],
  ['manual', 'Manual'],
])

/** How a source was added. A kind that this version doesn't know shows as it is. */
export const sourceKindLabel = (kind: string) => SOURCE_KIND_LABELS.get(kind) ?? kind

export const NO_SOURCE_LINKED = 'No source linked'
export const LOADING_SOURCES = 'Loading sources…'
export const CONFLICTING_SOURCES = 'Conflicting sources'
export const SEARCHING = 'Searching your knowledge base…'
export const ANSWER_READY = 'Answer ready'
export const SEARCH_UNAVAILABLE = 'Search is unavailable. Please try again.'
export const NO_ANSWER = 'No answer found in your knowledge base.'

/** Asked when an undo is answered 409 "visibility_widens". */
export const UNDO_FILING_VISIBILITY_CONFIRM_TITLE =
  'Undo this filing and take the document out of a folder shared only with specific people?'
export const UNDO_FILING_VISIBILITY_CONFIRM_LABEL = 'Undo anyway'
