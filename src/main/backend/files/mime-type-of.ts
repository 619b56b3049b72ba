import mime from 'mime'

/** The content type of a file, by its name. */
export function mimeTypeOf(fileName: string): string {
  // Without the check, a file that is just called "html" would count as a web page.
  return (fileName.includes('.') && mime.getType(fileName)) || 'application/octet-stream'
}
