/*
 * Draws stored files or addresses as a picture, a video or an audio player, with a placeholder or
 * a panel where there is nothing to play or see. `useMediaSrc` supplies the address and the state
 * of loading; `FileMedia` first settles failure, then waiting and absence, and only with an
 * address in hand goes on to `Picture` or `Player`. Load errors of the element go back through
 * `onLoadError`, and a changed `retryKey` mounts the element anew. The host can bring its own
 * image component and playback session through the media host ports.
 */
import { cn } from '@quendal/design-system/cn'
import { FileGlyph, ImageGlyph, MusicGlyph, VideoGlyph } from '@quendal/icons/glyphs'
import { useHostHook } from '@quendal/kit/host-hook'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { ownValue } from '@quendal/kit/own-value'
import {
  type ComponentProps,
  type KeyboardEvent,
  type ReactNode,
  type Ref,
  type RefCallback,
  useCallback,
  useState,
} from 'react'
import { type MediaElementType, mediaFailureLabel } from './failure-label'
import type { MediaRef } from './media-client'
import { MediaFailurePanel } from './media-failure-panel'
import { type PlaybackFacts, useMediaHostPorts } from './media-host-ports'
import { type MediaBox, MediaPlaceholder } from './media-placeholder'
import { isWebMediaUrl } from './media-refs'
import { useMediaSrc } from './use-media-src'

const SIZES = { xs: 24, sm: 32, md: 64, lg: 128, xl: 256 }
const ROUNDED = { none: 'rounded-none', sm: 'rounded-sm', md: 'rounded-md', lg: 'rounded-lg', full: 'rounded-full' }
const FITS = { cover: 'object-cover', contain: 'object-contain' }

type VideoProps = ComponentProps<'video'>

export interface FileMediaProps
  extends Pick<VideoProps, 'autoPlay' | 'loop' | 'muted' | 'playsInline' | 'preload' | 'controlsList' | 'poster'> {
  mediaRef: MediaRef | null | undefined
  /** `fill` takes the size of the container. */
  size?: keyof typeof SIZES | 'fill' | { readonly width: number; readonly height: number }
  fit?: 'cover' | 'contain' | 'fill'
  /** What stands there without media; null for nothing. */
  fallback?: 'icon' | 'skeleton' | null
  fallbackIcon?: ReactNode
  /** What stands there after a failure; `info` says why. */
  errorFallback?: 'info' | 'icon' | 'skeleton' | null
  alt?: string
  as?: MediaElementType
  controls?: boolean
  /** What the player of the page calls it. */
  playbackLabel?: string
  rounded?: keyof typeof ROUNDED
  border?: 'none' | 'subtle'
  onClick?(): void
  onError?(event: unknown): void
  onLoad?(): void
  mediaElementRef?: Ref<HTMLMediaElement | HTMLImageElement>
  crossOrigin?: ComponentProps<'img'>['crossOrigin']
  className?: string
}

/**
 * Takes the session's place when the host brings none, so `Player` has a hook to call at that spot
 * either way.
 */
const noSession = (_: PlaybackFacts) => {}

/**
 * Used when the host has no sink of its own. It serves function refs and object refs alike, and
 * `useCallback` keeps one callback until `ref` changes, since React takes a new callback for a new
 * ref and would detach and attach the element again.
 */
function useOwnSink(ref: Ref<HTMLMediaElement> | undefined): RefCallback<HTMLMediaElement> {
  return useCallback(
    (element) => {
      if (typeof ref === 'function') return ref(element)
      if (ref) ref.current = element
    },
    [ref],
  )
}

/**
 * The caller's `as` comes first, then the MIME type, then the kind from the resolution.
 * `video/mp4` gives `video`; `application/pdf` with kind `audio` gives `audio`; with neither word
 * it is `img`. A plain string has no MIME type, so the kind decides.
 */
function typeOf(ref: FileMediaProps['mediaRef'], as?: MediaElementType, kind?: string): MediaElementType {
  if (as) return as
  const [type] = ref && typeof ref === 'object' ? (ref.mime_type ?? '').split('/') : []
  return [type, kind].find((name) => name === 'video' || name === 'audio') ?? 'img'
}

const GLYPHS = { img: ImageGlyph, video: VideoGlyph, audio: MusicGlyph }

/** One stored file, or one address, as a picture or a player. */
export function FileMedia(props: FileMediaProps) {
  const { mediaRef, size = 'md', fit = 'cover', fallback = 'icon', errorFallback = 'info', alt = '', className } = props
  const media = useMediaSrc(mediaRef, { crossOrigin: props.crossOrigin !== undefined, onTerminal: props.onError })
  const { src, failed, failureReason, loading, error, resolution } = media
  const type = typeOf(mediaRef, props.as, resolution?.kind)
  // `md` becomes 64 by 64 and an object is taken as it is. `fill` leaves this undefined, so the
  // box has no width or height and gets `size-full` instead.
  const pixels =
    typeof size === 'object' ? size : size === 'fill' ? undefined : { width: SIZES[size], height: SIZES[size] }
  const box: MediaBox = {
    ...pixels,
    className: cn(
      ownValue(ROUNDED, props.rounded) ?? ROUNDED.md,
      props.border === 'subtle' && 'border border-border',
      !pixels && 'size-full',
      className,
    ),
  }
  const Glyph = mediaRef ? GLYPHS[type] : FileGlyph
  const glyph = props.fallbackIcon ?? <Glyph aria-hidden className="size-[min(1.25rem,60%)]" />
  const elementFailed = failureReason === 'element-load'

  // A failure that still leaves an address doesn't replace the media, unless the element itself
  // could not load that address.
  if (failed && (elementFailed || src === null)) {
    if (errorFallback === null) return null
    // After a failed element load the panel names the address that was tried; before that there is
    // none, so it names the file, or `unresolved-media` when there is no file id.
    const address = elementFailed ? (src ?? '') : fileAddress(mediaRef)
    // A web address whose load can't be mended gets a plain placeholder even with `info`, not the
    // panel with its address and report.
    const isForeign = elementFailed && resolution?.recoverable === false && isWebMediaUrl(address)
    if (errorFallback !== 'info' || isForeign) {
      // `element-load` names a phase and not a cause for people, so it is left out here and the
      // label is the general "failed to load".
      const label = elementFailed ? mediaFailureLabel(type) : mediaFailureLabel(type, failureReason, error)
      const kind = errorFallback === 'skeleton' ? 'skeleton' : 'icon'
      return <MediaPlaceholder kind={kind} box={box} glyph={glyph} failure={label} />
    }
    // Blob and element failures reach the panel with a null reason, which gives them the general
    // headline and makes the panel report them.
    const isBytes = failureReason === 'blob'
    return (
      <MediaFailurePanel
        address={address}
        mediaRef={mediaRef}
        type={type}
        phase={elementFailed ? 'element-load' : isBytes ? 'blob' : 'resolve'}
        reason={elementFailed || isBytes ? null : failureReason}
        alt={alt}
        box={box}
        glyph={glyph}
      />
    )
  }
  // Loading shows a skeleton whatever `fallback` says; `fallback` counts once loading is over and
  // there is still no address, and null then draws nothing.
  if (src === null) {
    if (loading) return <MediaPlaceholder kind="skeleton" box={box} />
    return fallback && <MediaPlaceholder kind={fallback} box={box} glyph={glyph} />
  }
  // `src` is laid over `media` again because it is known not to be null here, which the type of
  // `ElementProps` asks for.
  const element = { ...props, alt, box, fitClass: ownValue(FITS, fit), media: { ...media, src } }
  // A new key makes React throw the old element away and load again from scratch. For a player
  // this also resets `isPlaying`.
  if (type === 'img') return <Picture key={media.retryKey} {...element} />
  return <Player key={media.retryKey} {...element} type={type} />
}

const fileAddress = (ref: FileMediaProps['mediaRef']) =>
  ref && typeof ref === 'object' && 'file_id' in ref ? `file:${ref.file_id}` : 'unresolved-media'

interface ElementProps extends FileMediaProps {
  alt: string
  box: MediaBox
  fitClass?: string
  media: Omit<ReturnType<typeof useMediaSrc>, 'src'> & { readonly src: string }
}

/**
 * Makes an element act as a button for mouse and keys. Without `onClick` it gives undefined, and
 * spreading that adds neither role nor tab stop.
 */
const pressProps = (onClick: (() => void) | undefined) =>
  onClick && {
    onClick,
    role: 'button',
    tabIndex: 0,
    onKeyDown(event: KeyboardEvent) {
      if (event.key !== 'Enter' && event.key !== ' ') return
      // Space would otherwise scroll the page.
      event.preventDefault()
      onClick()
    },
  }

function Picture({ media, box, fitClass, alt, onClick, onLoad, mediaElementRef, crossOrigin }: ElementProps) {
  const { ImageComponent } = useMediaHostPorts()
  const { src, blobBacked, resolution, onLoadError } = media
  const { width, height } = box
  const className = cn(fitClass, onClick && 'focus-ring cursor-pointer', box.className)
  // The resolution's word holds even when it is false; the address is looked at only when `isCdn`
  // is absent.
  const isPublic = resolution?.isCdn ?? (src.startsWith('https://cdn.') || src.includes('/cdn/'))
  // The host's component is handed just address, text, size, class and error handler, so a picture
  // that needs a ref, a press, `onLoad` or `crossOrigin` must be a plain `img`.
  const isPlain = !blobBacked && !onLoad && !mediaElementRef && !crossOrigin && !onClick
  // Both sizes are needed: `lg` passes 128 by 128, while `fill` has neither and takes the `img`
  // below.
  if (ImageComponent && isPublic && isPlain && width && height) {
    return <ImageComponent {...{ src, alt, width, height, className }} onError={onLoadError} />
  }
  return (
    <img
      {...pressProps(onClick)}
      ref={mediaElementRef as Ref<HTMLImageElement>}
      referrerPolicy={blobBacked ? undefined : 'no-referrer'}
      crossOrigin={crossOrigin}
      src={src}
      alt={alt}
      style={{ width, height }}
      className={className}
      onLoad={onLoad}
      onError={onLoadError}
    />
  )
}

function Player({ media, box, fitClass, type, ...props }: ElementProps & { type: 'video' | 'audio' }) {
  const { mediaRef, alt, playbackLabel, onClick, onLoad, crossOrigin, controls = true } = props
  const { autoPlay, loop, muted, preload } = props
  const { playbackSession } = useMediaHostPorts()
  const useSink = useHostHook(() => playbackSession?.useMediaElementSink, useOwnSink)
  const useSession = useHostHook(() => playbackSession?.usePlaybackSession, noSession)
  const [isPlaying, setIsPlaying] = useState(false)
  // State and not a ref object, so that the arrival of the element causes a render and the session
  // hears of it.
  const [player, setPlayer] = useState<HTMLMediaElement | null>(null)
  const ref = useMergedRefs(useSink(props.mediaElementRef as Ref<HTMLMediaElement> | undefined), setPlayer)
  // Also the track key for a stored file. A string is its own key, and an object with `url` has
  // none.
  const fileId = mediaRef && typeof mediaRef === 'object' && 'file_id' in mediaRef ? mediaRef.file_id : undefined
  useSession({
    isPlaying,
    source: 'file-media',
    label: playbackLabel || alt || 'Media file',
    trackKey: typeof mediaRef === 'string' ? mediaRef : fileId,
    element: player,
  })
  const { width, height } = box
  const shared = {
    ...pressProps(onClick),
    ...{ ref, autoPlay, loop, muted, preload, controls, crossOrigin },
    src: media.src,
    'aria-label': alt || playbackLabel,
    onError: media.onLoadError,
    onLoadedData: onLoad,
    // The element's events drive this state, so playback begun by its own controls or by
    // `autoPlay` counts as well.
    onPlay: () => setIsPlaying(true),
    onPause: () => setIsPlaying(false),
    onEnded: () => setIsPlaying(false),
  }
  if (type === 'audio') return <audio {...shared} className={cn(!width && 'w-full', box.className)} />
  const { playsInline, controlsList, poster } = props
  return (
    <video
      {...shared}
      {...{ playsInline, controlsList, poster }}
      style={{ width, height }}
      className={cn(fitClass, box.className)}
    />
  )
}
