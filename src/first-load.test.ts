/*
 * Reads source files as text and follows their static imports from an entry, to learn which files
 * load together with it. One test checks that what the main entry reaches stays within the allowed
 * folders. The other collects the pages that the tables import dynamically and checks that no
 * entry reaches one of them statically.
 */
import { existsSync, readFileSync } from 'node:fs'
import { posix } from 'node:path'
import { expect, test } from 'vitest'

/**
 * Type imports are skipped because they vanish when compiled and load nothing.
 */
const STATIC_IMPORTS = /^import (?!type )(?:[\w\s{},*$]+ from )?'(\..+?)'/gm
const DYNAMIC_IMPORTS = /^(?!\s*(?:\/\/|\/?\*)).*?import\('(\..+?)'\)/gm

/** What every window loads before its first paint. */
const FIRST_LOAD = /^src\/(bridge\/|renderer\/(frame\/|shared\/|account\/|[^/]+$))/
const LAZY_TABLES = ['page-for.tsx', 'frame/screen.tsx', 'frame/area-pages.tsx', 'settings/page-content.tsx']

function importsOf(file: string, pattern: RegExp): string[] {
  // Joining with ".." drops the importing file's name, so "./frame/screen" in
  // src/renderer/main.tsx becomes src/renderer/frame/screen. Both extensions are tried, and only
  // paths that exist are kept.
  return [...readFileSync(file, 'utf8').matchAll(pattern)].flatMap(([, path = '']) =>
    ['.ts', '.tsx'].map((extension) => posix.join(file, '..', path) + extension).filter(existsSync),
  )
}

function loadedWith(entry: string): string[] {
  const files = new Set([entry])
  // A Set's loop also visits files added while it runs, so this follows imports to any depth. A
  // cycle still ends, since a file enters the set once.
  for (const file of files) for (const imported of importsOf(file, STATIC_IMPORTS)) files.add(imported)
  return [...files]
}

test('the first load holds no code of any area', () => {
  expect(loadedWith('src/renderer/main.tsx').filter((file) => !FIRST_LOAD.test(file))).toEqual([])
})

test.each(['main.tsx', 'frame/signed-in-app.tsx'])(
  '%s does not statically import what a table loads lazily',
  (name) => {
    const entry = `src/renderer/${name}`
    const lazy = LAZY_TABLES.flatMap((table) => importsOf(`src/renderer/${table}`, DYNAMIC_IMPORTS))
    // With an empty list the next check would pass whatever the entry imports, so one known page
    // must be found first.
    expect(lazy).toContain('src/renderer/calls/calls-page.tsx')
    expect(loadedWith(entry).filter((file) => file !== entry && lazy.includes(file))).toEqual([])
  },
)
