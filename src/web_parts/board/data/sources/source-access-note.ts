/** What somebody is told when they may not see a source, or a part of it. */
export type SourceAccessNote = {
  readonly line: string
  readonly hint: string | null
  readonly link: { readonly href: string; readonly label: string } | null
}

export function sourceExcludedClientsNote(count: number): SourceAccessNote {
  const clients = count === 1 ? '1 client is' : `${count} clients are`
  return { line: `${clients} left out, since you don’t have access to them.`, hint: null, link: null }
}

export function sourceNoAccessNote(sourceName: string): SourceAccessNote {
  return {
    line: `You don’t have access to these ${sourceName} figures.`,
    hint: 'An owner of the workspace can give it to you.',
    link: null,
  }
}
