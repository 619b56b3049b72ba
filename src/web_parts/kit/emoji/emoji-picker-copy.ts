/**
 * Holds the emoji picker's English wording in one place, with its loading, empty and failure
 * messages.
 */
export const EMOJI_PICKER_COPY = {
  label: 'Emoji',
  loading: 'Loading emoji…',
  recentEmpty: 'Emoji you pick show up here.',
  categoriesLabel: 'Emoji categories',
  slashTitle: 'Emoji',
  slashDescription: 'Insert an emoji',
  loadFailed: "Couldn't load emoji.",
  retry: 'Try again',
  searchLabel: 'Search emoji',
  searchPlaceholder: 'Search',
  noResults: 'No emoji found',
}
