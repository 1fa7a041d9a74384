/** The pixels of a CSS length, such as `var(--x, 0px)`. It forces a layout. */
export function measureCssLength(expression: string): number {
  if (typeof document === 'undefined') return 0
  const probe = document.createElement('div')
  Object.assign(probe.style, {
    position: 'fixed',
    top: '0',
    left: '0',
    width: '0',
    height: expression,
    visibility: 'hidden',
    pointerEvents: 'none',
  })
  document.body.append(probe)
  const { height } = probe.getBoundingClientRect()
  probe.remove()
  return Number.isFinite(height) ? height : 0
}
