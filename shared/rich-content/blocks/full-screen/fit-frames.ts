const LOWEST_FRAME_PX = 240

/**
 * Gives the iframes inside the room below them, until the returned function gives them their own height back. Those
 * that are as tall as their content stay so, since they can't scroll.
 */
export function fitFrames(content: HTMLElement): () => void {
  const frames = [...content.querySelectorAll<HTMLIFrameElement>('iframe:not([data-as-tall-as-content])')].map(
    (frame) => ({ frame, own: frame.getAttribute('style') }),
  )
  if (frames.length === 0) return () => {}

  function fillRoom(): void {
    for (const { frame } of frames) {
      const room = window.innerHeight - Math.max(0, frame.getBoundingClientRect().top)
      frame.style.setProperty('max-height', 'none', 'important')
      frame.style.setProperty('height', `${Math.round(Math.max(LOWEST_FRAME_PX, room))}px`, 'important')
    }
  }
  fillRoom()
  window.addEventListener('resize', fillRoom)
  return () => {
    window.removeEventListener('resize', fillRoom)
    for (const { frame, own } of frames) {
      if (own === null) frame.removeAttribute('style')
      else frame.setAttribute('style', own)
    }
  }
}
