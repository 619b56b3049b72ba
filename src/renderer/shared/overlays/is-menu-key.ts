/** The keys that ask for the menu of what has the focus: the menu key, and Shift+F10 where keyboards lack it. */
export function isMenuKey({ key, shiftKey }: { readonly key: string; readonly shiftKey: boolean }): boolean {
  return key === 'ContextMenu' || (key === 'F10' && shiftKey)
}
