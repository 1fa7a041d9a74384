/** To readers the element is another one from then on: the engine makes it anew where it has been a table meanwhile. */
export function renew(element: Element): void {
  const role = element.getAttribute('role')
  element.setAttribute('role', 'table')
  if (role === null) element.removeAttribute('role')
  else element.setAttribute('role', role)
}
