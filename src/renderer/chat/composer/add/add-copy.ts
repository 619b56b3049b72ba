/**
 * Holds the wording of the composer's add menu and the document picker; the composer also takes
 * `added` from here to tell screen readers which document went in.
 */
export const ADD_COPY = {
  add: 'Add files or documents',
  upload: 'Upload files',
  fromCortex: 'Add from Cortex',

  pickTitle: 'Add a document',
  pickText: 'Its link goes into your message.',
  search: 'Search documents',
  cancel: 'Cancel',
  loading: 'Loading documents…',
  failed: 'Couldn’t load the documents.',
  unavailable: 'Cortex isn’t available in this workspace.',
  empty: 'There are no documents in Cortex yet.',
  noMatch: 'No document matches your search.',
  added: (title: string) => `Added ${title} to your message.`,
}
