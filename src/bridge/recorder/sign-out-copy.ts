/** What became of a recording when its person was signed out: on the sign-in screen, and as a notice of the system. */
export const SIGN_OUT_COPY = {
  kept: 'You were signed out of Vemra. This call keeps recording. Sign in again to record your next calls.',
  keptEnded: "You were signed out of Vemra, so your next calls won't be recorded. Sign in again to record them.",
  stopped: 'You signed out, so Vemra stopped recording this call.',
}
