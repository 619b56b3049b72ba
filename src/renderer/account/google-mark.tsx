/** Google asks for its own four colours, in every theme. */
export function GoogleMark() {
  return (
    <svg viewBox="0 0 24 24" aria-hidden="true" className="size-4" fill="none" strokeWidth={4}>
      <path stroke="#ea4335" d="M17.95 6.65A8 8 0 0 0 5.07 8" />
      <path stroke="#fbbc05" d="M5.07 8a8 8 0 0 0 0 8" />
      <path stroke="#34a853" d="M5.07 16a8 8 0 0 0 12.07 2.13" />
      <path stroke="#4285f4" d="M12 12h8a8 8 0 0 1-2.86 6.13" />
    </svg>
  )
}
