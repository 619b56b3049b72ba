/**
 * Holds the wording of the text editor and builds the link to the deck in Google Slides.
 */
export const TEXT_EDIT_COPY = {
  editorLabel: 'Text on the slide',
  scopeNote: 'This changes the words alone. For fonts and layout,',
  openInSlides: 'open the deck in Google Slides',
  cancel: 'Cancel',
  save: 'Save text',
  markerLocked: 'A field fills this text, so it can’t be edited here',
  editAffordanceLabel: (text: string) => `Edit text: ${text}`,
}

export function slidesEditUrl(presentationId: string): string {
  // Encoding keeps the id in one path segment: "deck/1" becomes "deck%2F1".
  return `https://docs.google.com/presentation/d/${encodeURIComponent(presentationId)}/edit`
}
