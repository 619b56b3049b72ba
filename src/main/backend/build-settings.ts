/** Must match the installer's shortcuts: Windows uses it to attribute windows and notifications to the app. */
export const APP_ID = 'app.vemra.desktop'

/** The build's settings. Any may be empty: the app then says what it can't do. */
export type BuildSettings = Readonly<Record<(typeof NAMES)[number], string>>

const NAMES = [
  'VEMRA_BACKEND_URL',
  'VEMRA_BACKEND_KEY',
  'VEMRA_API_URL',
  'VEMRA_RECORDER_URL',
  'VEMRA_RECORDER_MODULE',
  'VEMRA_CRASH_REPORTS_URL',
  'VEMRA_SLACK_PHOTO_URL',
] as const

// Vite replaces these at build time, and only finds them when they are written out in full.
const BUILT_IN: Partial<BuildSettings> = {
  VEMRA_BACKEND_URL: import.meta.env.VEMRA_BACKEND_URL,
  VEMRA_BACKEND_KEY: import.meta.env.VEMRA_BACKEND_KEY,
  VEMRA_API_URL: import.meta.env.VEMRA_API_URL,
  VEMRA_RECORDER_URL: import.meta.env.VEMRA_RECORDER_URL,
  VEMRA_RECORDER_MODULE: import.meta.env.VEMRA_RECORDER_MODULE,
  VEMRA_CRASH_REPORTS_URL: import.meta.env.VEMRA_CRASH_REPORTS_URL,
  VEMRA_SLACK_PHOTO_URL: import.meta.env.VEMRA_SLACK_PHOTO_URL,
}

/** An app that isn't packaged lets the environment point it elsewhere; a person's copy can't be redirected. */
export function readBuildSettings({ packaged, env }: { packaged: boolean; env: NodeJS.ProcessEnv }): BuildSettings {
  const settingOf = (name: (typeof NAMES)[number]) =>
    ((packaged ? undefined : env[name]) ?? BUILT_IN[name] ?? '').trim()
  return Object.fromEntries(NAMES.map((name) => [name, settingOf(name)])) as BuildSettings // One entry for each name.
}
