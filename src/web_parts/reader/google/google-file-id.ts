const DOCS_HOST = 'docs.google.com'
const DRIVE_HOST = 'drive.google.com'
const GOOGLE_FILE_HOSTS: ReadonlySet<string> = new Set([DOCS_HOST, DRIVE_HOST])

const GOOGLE_FILE_ID_TOKEN = /^[\w-]{10,200}$/
/** After the host, an address can name the account that is signed in, as in "/a/example.com" and "/u/1". */
const ACCOUNT = '(?:/a/[^/]+)?(?:/u/\\d+)?'
const GOOGLE_DOCS_SURFACE_PATH = new RegExp(`^${ACCOUNT}/(?:document|spreadsheets|presentation)${ACCOUNT}/d/([\\w-]+)`)
const GOOGLE_DRIVE_FILE_PATH = new RegExp(`^${ACCOUNT}/file${ACCOUNT}/d/([\\w-]+)`)
const GOOGLE_DRIVE_FOLDER_PATH = new RegExp(`^(?:${ACCOUNT}/drive)?${ACCOUNT}/folders/([\\w-]+)`)
const GOOGLE_DRIVE_QUERY_ID_PATHS: ReadonlySet<string> = new Set(['/open', '/uc', '/folderview'])

/** The id of the file or folder that a link names. */
export function googleDriveFileIdFromUrl(link: string | null | undefined): string | null {
  if (!link || !URL.canParse(link)) return null
  const { protocol, hostname, pathname, searchParams } = new URL(link)
  if (protocol !== 'https:' && protocol !== 'http:') return null
  const host = canonicalHost(hostname)
  if (!GOOGLE_FILE_HOSTS.has(host)) return null
  for (const path of [GOOGLE_DOCS_SURFACE_PATH, GOOGLE_DRIVE_FILE_PATH, GOOGLE_DRIVE_FOLDER_PATH]) {
    const id = path.exec(pathname)?.[1]
    if (id) return id
  }
  const id = host === DRIVE_HOST && GOOGLE_DRIVE_QUERY_ID_PATHS.has(pathname) ? searchParams.get('id') : null
  return id && GOOGLE_FILE_ID_TOKEN.test(id) ? id : null
}

function canonicalHost(host: string): string {
  return host.toLowerCase().replace(/\.$/, '')
}
