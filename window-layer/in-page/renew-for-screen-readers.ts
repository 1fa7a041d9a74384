/**
 * To readers the element and all in it are others from then on: the engine makes them anew when it lays them out in
 * another way. Focus, caret, scroll positions and animations stay. Nobody sees it, as nothing is drawn meanwhile.
 */
export function renew(element: HTMLElement): void {
  const { style } = element
  const before = element.getAttribute('style')
  const [display, priority] = [style.getPropertyValue('display'), style.getPropertyPriority('display')]
  // The engine forgets a change that is taken back before it has looked.
  const look = () => getComputedStyle(element).display
  style.setProperty('display', look() === 'flex' ? 'block' : 'flex', 'important')
  look()
  style.setProperty('display', display, priority)
  if (before === null) element.removeAttribute('style')
  look()
}
