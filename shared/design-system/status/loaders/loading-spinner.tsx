/*
 * Shows an animated sign of waiting, mostly with a message beside it. The words for variant and
 * size are checked against tables first, and an unknown one becomes "dots" or "md". The small
 * looks are drawn by functions that receive the record of the chosen size, and their parts carry
 * numbered classes. The variant "workflow" goes to a titled panel of its own, which can also fill
 * the screen or stand before a backdrop.
 */
import { knownWord, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { MOTION_PULSE, MOTION_SPIN } from '@quendal/design-system/layers/motion'
import { BrainGlyph, LoaderCircleGlyph, SettingsGlyph, ZapGlyph } from '@quendal/icons/glyphs'
import type { ReactNode } from 'react'

const SIZES = {
  sm: { gap: 'gap-2', dot: 'size-1.5', bar: 'h-2 w-0.5', text: 'text-xs' },
  md: { gap: 'gap-3', dot: 'size-2', bar: 'h-2.5 w-1', text: 'text-sm' },
  lg: { gap: 'gap-4', dot: 'size-2.5', bar: 'h-4 w-1.5', text: 'text-base' },
}

type Size = (typeof SIZES)[keyof typeof SIZES]

/**
 * Counts from 1 because the class names do: 3 gives 1, 2, 3, and so loading-pulse-1 to
 * loading-pulse-3.
 */
const numbers = (count: number) => Array.from({ length: count }, (_, index) => index + 1)

const dots = (count: number, { dot }: Size) =>
  numbers(count).map((number) => (
    <span key={number} className={cn('rounded-full bg-primary', dot, `loading-pulse-${number}`)} />
  ))

/**
 * The order sets the number in the class: the third place gets loading-neuron-3. Each place is
 * also a React key, so no two may be equal.
 */
const NEURONS = ['top-1 start-2', 'top-1 end-2', 'top-2.5 start-1', 'top-2.5 end-1', 'bottom-1 start-2.5']

/**
 * The keys are typed as plain strings, so a lookup may find nothing, as it does for "workflow",
 * which has no entry here.
 */
const LOOKS: Readonly<Record<string, (size: Size) => ReactNode>> = {
  dots: (size) => dots(3, size),
  minimal: (size) => dots(1, size),
  bars: ({ bar }) =>
    numbers(4).map((number) => (
      <span key={number} className={cn('rounded-full bg-primary', bar, `loading-bounce-${number}`)} />
    )),
  // Takes no size: the drawing stays at size-6, and only the gap and the message text follow the
  // chosen size.
  brain: () => (
    <span className="relative inline-flex size-6 text-primary">
      <BrainGlyph className="size-6" />
      {NEURONS.map((place, index) => (
        <span
          key={place}
          className={cn('absolute size-0.5 rounded-full bg-current', place, `loading-neuron-${index + 1}`)}
        />
      ))}
      {numbers(2).map((number) => (
        <span
          key={number}
          className={cn(
            'absolute -inset-1 rounded-full border border-current opacity-30',
            `loading-brain-pulse-${number}`,
          )}
        />
      ))}
    </span>
  ),
}

/**
 * Only the keys count; they are the accepted words. A new small look needs an entry here and in
 * LOOKS: without this one it falls back to dots, without the other it draws nothing.
 */
const VARIANTS = { dots: '', bars: '', brain: '', minimal: '', workflow: '' }

export interface LoadingSpinnerProps {
  variant?: WordOf<typeof VARIANTS>
  size?: WordOf<typeof SIZES>
  message?: string
  /**
   * On unless set to false. The workflow panel doesn't read it.
   */
  showMessage?: boolean
  /** These and the rest are for the variant "workflow". */
  fullscreen?: boolean
  /**
   * The backdrop covers the spinner's own wrapper, so it spans the screen only if the wrapper
   * does, as with fullscreen.
   */
  overlay?: boolean
  title?: string
  /**
   * Wins over the message, which the panel shows only when this is missing or empty.
   */
  subtitle?: string
  showProgressSteps?: boolean
  /**
   * Goes on the outermost element in every variant.
   */
  className?: string
}

export function LoadingSpinner(props: LoadingSpinnerProps) {
  const variant = knownWord(VARIANTS, props.variant) ?? 'dots'
  const size = SIZES[knownWord(SIZES, props.size) ?? 'md']
  const { message, showMessage = true, fullscreen, overlay, className } = props
  // Backdrop and panel have the same z-index, so the panel must come later in the markup to lie on
  // top. Other variants ignore both flags and take the plain row below.
  if (variant === 'workflow' && (fullscreen || overlay))
    return (
      <div
        aria-busy="true"
        className={cn('relative flex items-center justify-center', fullscreen && 'h-screen w-screen', className)}
      >
        {overlay && <div className="absolute inset-0 z-50 bg-background/80 backdrop-blur-sm" />}
        <div className="relative z-50">
          <Workflow {...props} />
        </div>
      </div>
    )
  return (
    <div aria-busy="true" className={cn('flex items-center', size.gap, className)}>
      {variant === 'workflow' ? (
        <Workflow {...props} />
      ) : (
        <>
          <span aria-hidden className="inline-flex items-center gap-1">
            {LOOKS[variant]?.(size)}
          </span>
          {showMessage && (
            <span className={cn('text-muted-foreground', size.text)}>
              {message || (variant === 'brain' ? 'Processing...' : 'Loading...')}
            </span>
          )}
        </>
      )}
    </div>
  )
}

/**
 * Reads no size, so its measures are fixed. Empty strings count as missing and give the default
 * words. The three steps are static text and don't follow real progress.
 */
function Workflow({ title, subtitle, message, showProgressSteps = true }: LoadingSpinnerProps) {
  return (
    <div className="flex flex-col items-center gap-4 text-center">
      <span
        aria-hidden
        className="relative flex size-16 items-center justify-center rounded-full bg-primary/10 text-primary"
      >
        <SettingsGlyph className="size-7" />
        <ZapGlyph className="absolute end-0 bottom-0 size-5 rounded-full bg-background p-0.5" />
        <span
          className={cn('absolute inset-0 rounded-full border-2 border-primary/20 border-t-primary', MOTION_SPIN)}
        />
      </span>
      <h3 className="flex items-center gap-2 font-semibold text-base">
        <LoaderCircleGlyph aria-hidden className={cn('size-4', MOTION_SPIN)} />
        {title || 'Loading Workflow'}
      </h3>
      <p className="text-muted-foreground text-sm">{subtitle || message || 'Setting up your workflow...'}</p>
      {showProgressSteps && (
        <div className="flex flex-wrap items-center justify-center gap-2 text-muted-foreground text-xs">
          <span className={cn('size-1.5 rounded-full bg-primary', MOTION_PULSE)} />
          Loading
          <span className="h-px w-6 bg-border" />
          Initializing
          <span className="h-px w-6 bg-border" />
          Ready
        </div>
      )}
    </div>
  )
}
