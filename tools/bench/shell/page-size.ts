/*
 * Adds up the scripts that the built page names in its HTML and compares them with a build that
 * holds only React. `measure` reads the files in `dist/renderer`, so a build must exist first,
 * while `reactAlone` builds its small page in memory. Both count uncompressed bytes.
 */
import { readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { build } from 'vite'
import type { Figure } from '../figure'

const PAGES = 'dist/renderer'

/** The JavaScript that a window loads before it can show anything, against React with nothing to render. */
export async function measure(): Promise<Figure[]> {
  const page = readFileSync(join(PAGES, 'index.html'), 'utf8')
  // Takes `src` and `href` alike, so preloaded modules count along with the scripts themselves.
  // Chunks that are loaded later don't stand in the HTML and stay out.
  const scripts = [...page.matchAll(/(?:src|href)="([^"]+\.js)"/g)].map(([, file = '']) => join(PAGES, file))
  const bytes = scripts.reduce((sum, file) => sum + statSync(file).size, 0)
  return [
    {
      name: "The page's first JavaScript",
      unit: 'KB',
      value: bytes / 1000,
      baseline: { name: 'React alone', value: (await reactAlone()) / 1000 },
    },
  ]
}

async function reactAlone(): Promise<number> {
  const entry = 'react-alone'
  const source = "import { createRoot } from 'react-dom/client'; createRoot(document.body).render(null)"
  const result = await build({
    configFile: false,
    logLevel: 'error',
    build: { write: false, rolldownOptions: { input: entry } },
    plugins: [
      {
        name: entry,
        // The entry exists only in this plugin. Its made-up path lies in the working directory, so
        // `react-dom` resolves from the project's own packages.
        resolveId: (id) => (id === entry ? join(process.cwd(), `${entry}.js`) : null),
        load: (id) => (id.endsWith(`${entry}.js`) ? source : null),
      },
    ],
  })
  const results = [result].flat() as { output: { code?: string }[] }[] // Not in watch mode, so no watcher.
  // Assets have no `code` and count as zero.
  return results.flatMap(({ output }) => output).reduce((sum, { code = '' }) => sum + Buffer.byteLength(code), 0)
}
