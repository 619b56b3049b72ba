import './document-body.css'

/** A document's typography, for the editor and the reader alike. */
export const DOCUMENT_BODY_CLASS = 'document-body'
export const DOCUMENT_MEASURE_CLASS = 'max-w-3xl'
/** For the element around a table that is read. */
export const DOCUMENT_TABLE_SCROLL_CLASS = 'document-table'
/** Marks a picture of the text, edited or read. */
export const MARKDOWN_IMAGE_ATTRIBUTE = 'data-markdown-image'
