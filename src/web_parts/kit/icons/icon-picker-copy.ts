/**
 * Wording of the icon picker and its upload tab, with functions where a label depends on a name.
 */
export const ICON_PICKER_COPY = {
  add: (ownerName: string) => `Add an icon to ${ownerName}`,
  change: (ownerName: string) => `Change the icon of ${ownerName}`,
  loadFailed: 'Couldn’t open the icon picker. Try again.',
  saveFailed: 'Couldn’t save the icon. Try again.',
  label: 'Icon',
  tabsLabel: 'Kind of icon',
  emojiTab: 'Emoji',
  iconsTab: 'Icons',
  uploadTab: 'Upload',
  searchIcons: 'Search icons',
  noIconFound: 'No icon found',
  // Only the first letter is raised and each hyphen becomes a space: `arrow-up` reads `Arrow up`.
  iconName: (name: string) => name.charAt(0).toUpperCase() + name.slice(1).replaceAll('-', ' '),
  chooseImage: 'Choose a picture',
  noIcon: 'No icon',
  /** Of a space without an icon. */
  firstLetter: 'Show the first letter of its name',
}
