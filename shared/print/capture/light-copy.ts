/** Draws the copy of a dark page in its light colours, for white paper. */
export function inLight(page: Document): void {
  const root = page.documentElement
  root.classList.remove('dark')
  root.classList.add('light')
  if (root.dataset.theme === 'dark') root.dataset.theme = 'light'
  root.style.colorScheme = 'light'
}
