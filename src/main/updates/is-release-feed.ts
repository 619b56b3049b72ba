/** Takes the text of "app-update.yml", which packaging writes from `publish`. An address in ".invalid" is a placeholder. */
export function isReleaseFeed(config: string): boolean {
  return /^provider:/m.test(config) && !/^url:.*\.invalid\b/m.test(config)
}
