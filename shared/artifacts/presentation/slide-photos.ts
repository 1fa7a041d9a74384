import { sharedContext } from '@quendal/kit/shared-context'
import { resolveSlideImage } from '@quendal/rich-content/blocks/app-bindings/learning'
import type { MediaRef } from '@quendal/rich-content/media/media-client'
import { use, useEffect, useState } from 'react'
import { imagePromptOf, imageRefOf, type Slide } from './deck-data'

type SlidePhoto = Awaited<ReturnType<typeof resolveSlideImage>>
type FindPhoto = (prompt: string) => Promise<SlidePhoto>

/** Asks once for each prompt of a deck, whose slides are drawn large and as thumbnails. */
export function createPhotoFinder(): FindPhoto {
  const asked = new Map<string, Promise<SlidePhoto>>()
  return (prompt) => {
    const answer = asked.get(prompt) ?? resolveSlideImage(prompt)
    asked.set(prompt, answer)
    return answer
  }
}

export const PhotoFinderContext = sharedContext<FindPhoto>('@quendal/artifacts/slide-photos', (prompt) =>
  resolveSlideImage(prompt),
)

interface SlideImage {
  readonly url?: MediaRef
  readonly credit?: string
  readonly creditUrl?: string
  readonly loading: boolean
}

/** The image that a slide names, or the photo that the application around finds for its words. */
export function useSlideImage(slide: Slide): SlideImage {
  const findPhoto = use(PhotoFinderContext)
  const own = imageRefOf(slide)
  const prompt = own === undefined ? imagePromptOf(slide) : undefined
  const [answer, setAnswer] = useState<{ readonly prompt: string; readonly photo: SlidePhoto }>()
  useEffect(() => {
    if (prompt === undefined) return
    let isLeft = false
    findPhoto(prompt).then(
      (photo) => isLeft || setAnswer({ prompt, photo }),
      // The host tells its failures itself, and the slide goes on waiting.
      () => {},
    )
    return () => {
      isLeft = true
    }
  }, [prompt, findPhoto])

  if (prompt === undefined) return { url: own, loading: false }
  return answer?.prompt === prompt ? { ...answer.photo, loading: false } : { loading: true }
}
