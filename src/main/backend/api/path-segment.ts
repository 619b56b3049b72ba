/** An id from a page as one segment of a path. Encoding alone isn't enough: "." and ".." would reach another route. */
export function pathSegment(id: string): string {
  if (id === '' || id === '.' || id === '..') throw new Error('Not an id that a path can hold')
  return encodeURIComponent(id)
}
