/*
 * Builds the page on which a person allows or refuses the sign-in, with the request's own query
 * kept in its form.
 */
import type { Person } from '../company/people'
import { type Answer, file } from '../route'

/** What Google shows in the browser. Both buttons come back to the same address with the person's decision. */
export function consentPage({ name, email }: Person, query: URLSearchParams): Answer {
  // Submitting a GET form replaces the address's query, so `redirect_to` and `code_challenge`
  // would be lost without these hidden fields.
  const fields = [...query].map(
    ([key, value]) => `<input type="hidden" name="${escapeHtml(key)}" value="${escapeHtml(value)}">`,
  )
  const html = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="color-scheme" content="light dark">
<title>Sign in with Google</title>
<style>
  body { font: 16px/1.5 system-ui, sans-serif; max-width: 22rem; margin: 20vh auto; padding: 0 1rem }
  button { font: inherit; padding: 0.5rem 1rem }
</style>
<h1>Vemra wants to know who you are</h1>
<p>It will see the name and the e-mail address of ${escapeHtml(name)} (${escapeHtml(email)}).</p>
<form>${fields.join('')}
  <button name="decision" value="allow">Allow</button>
  <button name="decision" value="refuse">Refuse</button>
</form>
</html>`
  return file(Buffer.from(html), 'text/html; charset=utf-8')
}

function escapeHtml(text: string): string {
  // One pass over the text, so the `&` of a new entity isn't escaped again: `"` becomes `&#34;`.
  return text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)
}
