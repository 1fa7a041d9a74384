import { isolateForCapture } from './capture-frame'
import { hasFlipFaces, unfoldFlipFaces } from './flip-faces'

/**
 * Hands over the element, or a copy that the drawing library gets right. As for images, it would take one for another
 * whose address differs in its query alone, ask only once for one that needs the person's cookies, and draw nothing at
 * all because of one that is very large. Of a card that turns around it draws both faces over each other.
 */
export async function withDrawableCopy<Drawn>(
  element: HTMLElement,
  pixelRatio: number,
  draw: (element: HTMLElement) => Promise<Drawn>,
): Promise<Drawn> {
  if (!element.querySelector('img') && !hasFlipFaces(element)) return draw(element)
  const frame = await isolateForCapture(element)
  try {
    unfoldFlipFaces(frame.element)
    const images = [...frame.element.querySelectorAll('img')]
    await Promise.all(images.map((image) => takeIn(image, pixelRatio)))
    return await draw(frame.element)
  } finally {
    frame.dispose()
  }
}

/** Puts the image's own picture in place of its address, no larger than it is drawn. */
async function takeIn(image: HTMLImageElement, pixelRatio: number): Promise<void> {
  const address = image.currentSrc || image.src
  if (!address) return
  const { offsetWidth: width, offsetHeight: height } = image
  const picture = await loadedPicture(address)
  const scale = Math.min(
    1,
    Math.max((width * pixelRatio) / picture.naturalWidth, (height * pixelRatio) / picture.naturalHeight) || 1,
  )
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(picture.naturalWidth * scale))
  canvas.height = Math.max(1, Math.round(picture.naturalHeight * scale))
  canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height)
  // Without them the smaller picture would take less room.
  Object.assign(image.style, { width: `${width}px`, height: `${height}px`, boxSizing: 'border-box' })
  image.removeAttribute('srcset')
  image.src = canvas.toDataURL()
  await image.decode()
}

async function loadedPicture(address: string): Promise<HTMLImageElement> {
  const own = URL.createObjectURL(await fetchedImage(address))
  try {
    const picture = new Image()
    picture.src = own
    await picture.decode()
    return picture
  } catch {
    throw unloadable()
  } finally {
    URL.revokeObjectURL(own)
  }
}

/** An open server refuses whoever sends cookies, and a closed one whoever doesn't. */
async function fetchedImage(address: string): Promise<Blob> {
  for (const credentials of ['same-origin', 'include'] as const) {
    const answer = await fetch(address, { credentials }).catch(() => undefined)
    if (answer?.ok) return answer.blob()
  }
  throw unloadable()
}

const unloadable = () => new Error('An image on this surface could not be loaded, so the picture was not made.')
