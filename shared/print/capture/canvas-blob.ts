const encoded = (canvas: HTMLCanvasElement, type: string, quality?: number) =>
  new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, quality))

export async function canvasToBlob(canvas: HTMLCanvasElement, type = 'image/png', quality?: number): Promise<Blob> {
  const blob = await encoded(canvas, type, quality)
  // A browser has none for a canvas that is larger than it can hold.
  if (!blob) throw new Error('The image could not be encoded.')
  return blob
}
