import { Button } from '@quendal/design-system/control-button'
import { useCopyFlash } from '@quendal/design-system/copy-flash'
import { MenuLookDivider, MenuLookItem, MenuLookPopoverContent } from '@quendal/design-system/menu-look'
import { Popover, PopoverAnchor } from '@quendal/design-system/popover'
import {
  CheckGlyph,
  CopyGlyph,
  FileCodeGlyph,
  SparklesGlyph,
  TypeGlyph,
  WandSparklesGlyph,
} from '@quendal/icons/glyphs'
import { toast } from '@quendal/kit/notify'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts'
import { type KeyboardEvent, type MouseEvent, useLayoutEffect, useRef, useState } from 'react'
import { aiEnvelopeText } from './ai-envelope'
import { copyWithBody } from './copy-body'
import { type CopyMenuButtonProps, copyButtonLook, type WokenBy } from './copy-button-look'
import { copyContent, copyOrTell, markdownOf } from './copy-content'
import {
  COPY_FLAVOR_LABELS,
  COPY_FOR_AI_LABEL,
  type CopyFlavor,
  copyFlavorLabel,
  defaultCopyFlavor,
} from './copy-flavor'
import { useHoldGesture } from './use-hold-gesture'

const COPIED_MS = 1600

const ROWS = [
  { flavor: 'markdown', Glyph: FileCodeGlyph },
  { flavor: 'text', Glyph: TypeGlyph },
  { flavor: 'formatted', Glyph: WandSparklesGlyph },
] as const

/** The field that a text is copied through where the browser offers nothing better. */
const isCopyField = (target: EventTarget | null) =>
  target instanceof HTMLTextAreaElement && target.readOnly && target.style.opacity === '0'

const copyForAi = ({ title, label = 'content', copyForAi: ownText, ...what }: CopyMenuButtonProps) =>
  copyWithBody(async (body) => {
    const text = ownText
      ? await ownText()
      : aiEnvelopeText({
          kind: 'content',
          location: title ? `Quendal — ${title}` : document.title || 'Quendal',
          description: `The ${label} as shown in Quendal.`,
          data: body.cleanCopyMarkdown(markdownOf(what)),
          dataFormat: 'markdown',
        })
    const copied = await body.writeClipboardFlavors(text)
    if (copied) toast.success('Copied for AI')
    return copied
  })

interface CopyMenuPopoverProps extends CopyMenuButtonProps {
  wokenBy?: WokenBy
  /** The button that this replaces has the keyboard. */
  takesFocus?: boolean
}

/** The copy button with a menu of all ways to copy. */
export function CopyMenuPopover({ wokenBy, takesFocus, ...props }: CopyMenuPopoverProps) {
  const { label = 'content', size = 'sm', ink, preserveSelection, disabled, className, trigger } = props
  const isUnified = useUnifiedBlocks()
  const [isOpen, setIsOpen] = useState(false)
  /** What the press that opened the menu has copied. */
  const [copiedAtOpening, setCopiedAtOpening] = useState<CopyFlavor>()
  // A press on the button that this replaces may end only now.
  const [heard, setHeard] = useState<WokenBy>()
  if (heard !== wokenBy) {
    setHeard(wokenBy)
    if (wokenBy === 'click' || wokenBy === 'hold') setIsOpen(true)
    if (wokenBy === 'click' && isUnified) setCopiedAtOpening(defaultCopyFlavor())
  }
  const { copied: showsCopied, flash } = useCopyFlash(COPIED_MS)
  const button = useRef<HTMLButtonElement>(null)
  const menu = useRef<HTMLDivElement>(null)
  const entersMenu = useRef(false)
  const running = useRef(0)
  const { handlers, takeClick } = useHoldGesture(() => {
    setCopiedAtOpening(undefined)
    setIsOpen(true)
  }, isUnified)

  useLayoutEffect(() => {
    if (wokenBy === 'click') flash()
  }, [wokenBy, flash])
  // Before the next key: by then the person may have gone on, and must not be called back.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only at first.
  useLayoutEffect(() => {
    if (takesFocus) button.current?.focus({ preventScroll: true })
  }, [])

  async function write(flavor: CopyFlavor | 'ai'): Promise<boolean> {
    const copied = await (flavor === 'ai' ? copyOrTell(() => copyForAi(props)) : copyContent(props, flavor))
    if (copied) flash()
    return copied
  }

  async function press() {
    const kind = takeClick()
    if (kind === 'held') return
    const flavor = defaultCopyFlavor()
    setCopiedAtOpening(undefined)
    if (kind === 'click') setIsOpen(true)
    running.current++
    try {
      const copied = await write(flavor)
      if (copied && kind === 'click' && isUnified) setCopiedAtOpening(flavor)
    } finally {
      setTimeout(() => running.current--)
    }
  }

  function choose(flavor: CopyFlavor | 'ai') {
    setIsOpen(false)
    setCopiedAtOpening(undefined)
    if (flavor === copiedAtOpening) flash()
    else void write(flavor)
  }

  /** The menu leaves the keyboard on the button, so that a press copies again. The arrow leads into it. */
  function enterMenu(event: KeyboardEvent) {
    if (event.key !== 'ArrowDown') return
    event.preventDefault()
    if (isOpen) menu.current?.querySelector<HTMLElement>('[data-copy-row]')?.focus()
    entersMenu.current = !isOpen
    setIsOpen(true)
  }

  const keepSelection = (event: MouseEvent) => preserveSelection && event.preventDefault()
  const name = copyFlavorLabel(`Copy ${label}`)
  return (
    <Popover open={isOpen} onOpenChange={setIsOpen}>
      <PopoverAnchor asChild>
        {trigger ? (
          <span className="inline-flex">{trigger({ onClick: () => void press(), 'data-content-copy': '' })}</span>
        ) : (
          <Button
            {...copyButtonLook(size, ink)}
            {...handlers}
            ref={button}
            icon={showsCopied ? <CheckGlyph /> : <CopyGlyph />}
            aria-label={name}
            title={name}
            disabled={disabled}
            className={className}
            data-content-copy=""
            data-orvek-button=""
            onMouseDown={keepSelection}
            onKeyDown={enterMenu}
            onClick={() => void press()}
          />
        )}
      </PopoverAnchor>
      <MenuLookPopoverContent
        roving
        align="start"
        aria-label="Copy as"
        data-content-copy-menu=""
        ref={menu}
        onOpenAutoFocus={(event) => {
          if (!entersMenu.current) event.preventDefault()
          entersMenu.current = false
        }}
        onCloseAutoFocus={(event) => {
          event.preventDefault()
          // Whoever has chosen a row by the keyboard goes on from the button.
          if (document.activeElement === document.body) button.current?.focus({ preventScroll: true })
        }}
        onFocusOutside={(event) => {
          const isOnButton = button.current?.contains(event.target as Node | null)
          if (running.current > 0 || isOnButton || isCopyField(event.target)) event.preventDefault()
        }}
      >
        {ROWS.map(({ flavor, Glyph }) => {
          const isDefault = flavor === defaultCopyFlavor()
          return (
            <MenuLookItem
              key={flavor}
              icon={<Glyph />}
              label={COPY_FLAVOR_LABELS[flavor]}
              data-copy-row={flavor}
              {...(isDefault && { trail: 'Default', 'data-copy-default': '' })}
              onMouseDown={keepSelection}
              onClick={() => choose(flavor)}
            />
          )
        })}
        <MenuLookDivider />
        <MenuLookItem
          icon={<SparklesGlyph />}
          label={COPY_FOR_AI_LABEL}
          data-copy-row="ai"
          onMouseDown={keepSelection}
          onClick={() => choose('ai')}
        />
      </MenuLookPopoverContent>
    </Popover>
  )
}
