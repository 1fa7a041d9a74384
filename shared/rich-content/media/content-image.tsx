import { Button } from '@quendal/design-system/control-button'
import { useOpenOverlay } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { UnlessStopped } from '@quendal/rich-content/blocks/failures/unless-stopped'
import { useUnifiedBlocksOffInChat } from '@quendal/rich-content/contexts/unified-blocks'
import { type ComponentProps, type Ref, use, useState } from 'react'
import { ImageFailed, ImageLoading } from './image-boxes'
import { ImageGate, useForeignImageHost } from './image-gate'
import { InLinkContext } from './in-link'
import { type MediaRef, useOptionalMediaClient } from './media-client'
import { classifyPlatformUrl } from './platform-addresses'
import { useMediaRefFromUrl } from './use-media-ref'
import { useMediaSrc } from './use-media-src'

/** All that drawing a picture needs to know of where it comes from. */
interface ContentImageSourceView {
  /** Nothing while the address isn't known. */
  readonly src: string | null
  readonly failed: boolean
  retry?(): void
  /** Another number loads the picture anew. */
  readonly retryKey: number
  onLoadError?(event?: unknown): void
  readonly referrerPolicy?: 'no-referrer'
}

type PictureProps = Pick<
  ComponentProps<'img'>,
  'alt' | 'title' | 'width' | 'height' | 'className' | 'style' | 'onDoubleClick'
>

interface FrameProps extends PictureProps {
  /** On lines of its own. */
  block?: boolean
  imgRef?: Ref<HTMLImageElement>
  pressable?: boolean
}

interface ContentImageProps extends FrameProps {
  src: string
  /** False draws the picture unasked, wherever it lies. */
  gate?: boolean
  source?: ContentImageSourceView
}

/** The text holds the drawing itself. */
const WRITTEN_DRAWING = /^\s*data:image\/svg/i

let openings = 0

/** Opens the picture in a view of its own. */
function useImagePress(address: string, alt = ''): (() => void) | undefined {
  const open = useOpenOverlay()
  if (!open || address === '') return undefined
  const source = classifyPlatformUrl(address)?.source
  if (source?.kind === 'file_id') {
    const { fileId } = source
    return () =>
      open({
        overlayId: 'filePreviewWindow',
        data: { fileId, pageNumber: null, initialTab: null, navigationRequestId: ++openings },
      })
  }
  const data = { images: [address], initialIndex: 0, ...(alt && { alts: [alt], title: alt }) }
  return () => open({ overlayId: 'imageViewer', instanceId: 'default', data })
}

/** The picture at an address that needs nobody's help. */
function usePlainSource(address: string): ContentImageSourceView {
  const isForeign = useForeignImageHost(address) !== undefined
  const [{ of, tries, failed }, setState] = useState({ of: address, tries: 0, failed: false })
  const isCurrent = of === address
  const retryKey = isCurrent ? tries : 0
  return {
    src: address,
    failed: isCurrent && failed,
    retryKey,
    retry: () => setState({ of: address, tries: retryKey + 1, failed: false }),
    onLoadError: () => setState({ of: address, tries: retryKey, failed: true }),
    ...(isForeign && { referrerPolicy: 'no-referrer' }),
  }
}

function ImageFrame({
  address,
  source,
  block,
  imgRef,
  pressable = true,
  onDoubleClick,
  ...picture
}: FrameProps & { address: string; source: ContentImageSourceView }) {
  const { src, failed, retry, retryKey, onLoadError, referrerPolicy } = source
  const isOffInChat = useUnifiedBlocksOffInChat()
  const open = useImagePress(address, picture.alt)
  const isInLink = use(InLinkContext)
  const press = pressable && !isOffInChat && !isInLink ? open : undefined
  if (failed) return <ImageFailed alt={picture.alt} block={block} onRetry={retry} />
  if (!src) return <ImageLoading alt={picture.alt} block={block} />
  const label = picture.alt || 'Image'
  const image = (
    <img
      {...picture}
      key={retryKey}
      ref={imgRef}
      src={src}
      alt={label}
      referrerPolicy={referrerPolicy}
      onError={onLoadError}
      onDoubleClick={press ? undefined : onDoubleClick}
    />
  )
  const pressed = press ? (
    <Button placement="media" mediaFill="none" data-rc-image-press="" aria-label={label} onClick={press}>
      {image}
    </Button>
  ) : (
    image
  )
  if (!WRITTEN_DRAWING.test(src)) return pressed
  return (
    <UnlessStopped source={src} what="picture">
      {pressed}
    </UnlessStopped>
  )
}

interface AddressedProps extends FrameProps {
  address: string
}

const PlainImage = (props: AddressedProps) => <ImageFrame {...props} source={usePlainSource(props.address)} />

/** A file of the platform, which the media client gets with the person's rights. */
function FileImage({ mediaRef, ...props }: AddressedProps & { mediaRef: MediaRef }) {
  const media = useMediaSrc(mediaRef)
  const { src, failed, retry, retryKey, onLoadError } = media
  const isForeign = useForeignImageHost(src ?? '') !== undefined
  const source: ContentImageSourceView = {
    src,
    failed,
    retry,
    retryKey,
    onLoadError,
    ...(isForeign && { referrerPolicy: 'no-referrer' }),
  }
  return <ImageFrame {...props} source={source} />
}

function AddressedImage(props: AddressedProps) {
  const client = useOptionalMediaClient()
  const mediaRef = useMediaRefFromUrl(props.address)
  return client && mediaRef ? <FileImage {...props} mediaRef={mediaRef} /> : <PlainImage {...props} />
}

/** A picture of a text, wherever it lies and whoever wrote the text. */
export function ContentImage({ src, gate = true, source, ...frame }: ContentImageProps) {
  const image = source ? (
    <ImageFrame {...frame} address={src} source={source} />
  ) : (
    <AddressedImage {...frame} address={src} />
  )
  if (!gate) return image
  return (
    <ImageGate src={src} alt={frame.alt}>
      {image}
    </ImageGate>
  )
}
