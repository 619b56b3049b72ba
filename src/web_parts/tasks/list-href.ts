type ListPlace = { readonly spaceId: string; readonly listId: string; readonly folderId?: string | null }

/** The web app's address of a list, which shows it within a folder if one is given. */
export function listHref({ spaceId, listId, folderId }: ListPlace): string {
  const path = `/spaces/${encodeURIComponent(spaceId)}/lists/${encodeURIComponent(listId)}`
  return folderId ? `${path}?${new URLSearchParams({ folderId })}` : path
}

export function taskHref(place: ListPlace, taskId: string): string {
  const href = listHref(place)
  return `${href}${href.includes('?') ? '&' : '?'}task=${encodeURIComponent(taskId)}`
}
