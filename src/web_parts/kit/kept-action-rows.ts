/**
 * Where the web app marks its cached rows of these agent actions as stale. The desktop app keeps no such rows, so the
 * request's result or failure just passes through.
 */
export function markKeptActionRowsWhenSettled<Result>(
  _ids: readonly string[],
  request: Promise<Result>,
): Promise<Result> {
  return request
}
