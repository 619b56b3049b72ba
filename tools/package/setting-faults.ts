import { secureOrigin } from '../../src/main/backend/links/secure-origin'

/** Why an installer with these settings couldn't work, one line for each. `packages` are those that it holds. */
export function settingFaults(settings: Readonly<Record<string, string>>, packages: readonly string[]): string[] {
  const settingOf = (name: string) => (settings[name] ?? '').trim()
  const faults = ['VEMRA_BACKEND_URL', 'VEMRA_API_URL']
    .filter((name) => secureOrigin(settingOf(name)) === null)
    .map((name) => `${name} must be an https address.`)
  if (!settingOf('VEMRA_BACKEND_KEY')) faults.push('VEMRA_BACKEND_KEY is missing.')

  const module = settingOf('VEMRA_RECORDER_MODULE')
  const isPacked = module.startsWith('file:') || packages.some((name) => `${module}/`.startsWith(`${name}/`))
  if (settingOf('VEMRA_RECORDER_URL') && !isPacked) {
    faults.push('VEMRA_RECORDER_MODULE must be a package under "dependencies" in package.json, or a file URL.')
  }
  return faults
}
