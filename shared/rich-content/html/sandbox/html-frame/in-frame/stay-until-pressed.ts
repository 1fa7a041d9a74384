/** No policy keeps a page from leading itself to an address that says what it knows. Whoever presses a link still gets there. */
export function stayUntilPressed(): void {
  window.navigation?.addEventListener('navigate', (event) => {
    const { sameDocument, url } = event.destination
    const isAsked = sameDocument || url === location.href || navigator.userActivation.isActive
    if (!isAsked) event.preventDefault()
  })
}
