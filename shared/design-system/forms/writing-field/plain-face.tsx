import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Textarea } from '@quendal/design-system/control-textarea'
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { useAutoGrow } from '@quendal/design-system/textarea/auto-grow'
import { useSizeRef } from '@quendal/design-system/use-size-ref'
import { warnMissingAddOn } from '@quendal/design-system/writing-add-ons'
import { Maximize2Glyph } from '@quendal/icons/glyphs'
import { useMediaQuery } from '@quendal/kit/media-query'
import { TapTargetFullscreenButton, TapTargetMoreButton } from '@quendal/tap-target'
import { type CSSProperties, type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { FieldLayout } from './layout/field-layout'
import { FocusKeeper } from './layout/focus-keeper'
import { fieldControlSizes } from './layout/fold-controls'
import { splitPlacementClasses } from './layout/placement-classes'
import { plainControls } from './layout/plain-controls'
import type { FieldMenuRowRecord } from './menu/field-menu'
import { MoreMenu } from './menu/more-menu'
import { useFieldMenu, voiceRows } from './menu/use-field-menu'
import { MENU_SHORTCUTS } from './sending/composer-keys'
import { TapSendButton } from './sending/tap-send-button'
import type { ProTextareaProps } from './types'
import type { WritingField } from './use-writing-field'
import { DictationButton } from './voice/dictation-button'

const FILLS = /(^|\s)(h-full|h-dvh|flex-1|grow|inset-0|min-h-0)(\s|$)/
const SMALL_FONT_PX = 14
const OVERFLOW_SLACK_PX = 2

interface PlainFaceProps {
  field: WritingField
  props: ProTextareaProps
  expandDialog: ReactNode
  onExpand(): void
}

/** A long text with its buttons over its end, or below it. */
export function PlainFace({ field, props, expandDialog, onExpand }: PlainFaceProps) {
  const { appearance, bare, editor, rows, autoGrow, maxHeight, floatingLabel, controlsHost, header, belowText } = props
  const { audioSettings = 'menu', menuActions = 'all', enableVoice = true, auxiliaryControlsTabIndex = -1 } = props
  const { element, elementProps, elementRef, text, dictation, sending, addOns, disabled, isFocused, isHovered } = field
  const isHero = appearance === 'hero'
  const touchGrow = props.touchGrow ?? isHero
  const controls = editor ? 'row' : (props.controls ?? (rows !== undefined && rows <= 1 ? 'inline' : 'row'))
  const isInline = controls === 'inline'
  const expandable = Boolean(props.expandable && !editor)

  const menu = useFieldMenu(elementRef, () => statistics.closePanel())

  const [fieldWidth, setFieldWidth] = useState(0)
  const [hasSmallFont, setSmallFont] = useState(false)
  const [clusterWidth, setClusterWidth] = useState(0)
  const [clusterHeight, setClusterHeight] = useState(0)
  const [overflows, setOverflows] = useState(false)
  const widthProbe = useSizeRef<HTMLSpanElement>((probe) => {
    setFieldWidth(probe.offsetWidth)
    const font = elementRef.current && getComputedStyle(elementRef.current).fontSize
    setSmallFont(font ? Number.parseFloat(font) < SMALL_FONT_PX : false)
  })
  const cluster = useSizeRef<HTMLDivElement>(({ offsetWidth, offsetHeight }) => {
    setClusterWidth(offsetWidth)
    setClusterHeight(offsetHeight)
  })

  const coarse = useMediaQuery('(pointer: coarse)')
  const dense = (isInline && hasSmallFont) || (props.controlDensity === 'dense' && !coarse)
  const hasMenuItems =
    field.api.showCopyButton ||
    (addOns.Menu !== undefined &&
      addOns.menuHasItems?.('textarea', field.api.addOnProps, field.api.showCopyButton) !== false)
  const shown = plainControls({
    controls,
    hasControlsHost: Boolean(controlsHost),
    hasLineEditor: Boolean(editor?.singleLine),
    fieldWidth,
    sizes: fieldControlSizes({ touchGrow, dense, coarse }),
    disabled,
    sendable: props.onSubmit !== undefined,
    showsSend: sending.showsButton,
    expandable,
    overflows,
    enableVoice,
    hasAudioSettings: audioSettings === 'menu',
    hasMicrophone: dictation.isOffered,
    voiceRuns: dictation.isRunning,
    hasMenuActions: menuActions !== 'none',
    hasMenuItems,
    menuFromKeyboard: menu.isOfKeys,
  })
  const hasMenu = shown.more && controlsHost !== 'none'
  const isEngaged =
    !disabled && (isHero || controlsHost instanceof Element || isHovered || isFocused || dictation.isRunning)

  // The buttons grow with the person's text size, and their room with them.
  const lineHeight = Math.max(hasSmallFont && dense ? 34 : 44, isInline ? clusterHeight + 6 : 0)
  const minHeight = isInline ? Math.max(props.minHeight ?? 0, lineHeight) : props.minHeight
  useAutoGrow(elementRef, { value: text, autoGrow: autoGrow && !editor, minHeight, maxHeight, withBorders: true })

  // What no longer fits changes with the text and with its room.
  const readOverflow = useEffectEvent(() => {
    const at = elementRef.current
    setOverflows(expandable && at !== null && at.scrollHeight > at.clientHeight + OVERFLOW_SLACK_PX)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: the text changes what is read from the page.
  useLayoutEffect(() => readOverflow(), [text, expandable])
  useEffect(() => {
    if (!element || !expandable) return
    const sizes = new ResizeObserver(() => readOverflow())
    sizes.observe(element)
    return () => sizes.disconnect()
  }, [element, expandable])

  const statistics = useStatistics(field, props, shown.ownItems)
  const { placement, own } = splitPlacementClasses(props.className)
  const fills = !autoGrow && FILLS.test(`${props.className} ${props.wrapperClassName}`)
  const hasFrame = (isGiven(header) || isGiven(belowText)) && !editor && !bare
  const bottomReserve = shown.reservesBottom ? Math.max(44, clusterHeight + 6) + (isHero && !dense ? 12 : 0) : 0
  const cornerReserve = shown.hasWideCorner ? Math.max(36, clusterHeight - 2) + (isHero ? 4 : 0) : 0
  const label = props.auxiliaryControlsLabel
  const expandName = label ? `Expand ${label}` : 'Expand'
  const moreName = label ? `More options for ${label}` : 'More options'
  const style: CSSProperties = {
    ...(minHeight && { minHeight }),
    ...(maxHeight && { maxHeight }),
    ...(isInline && {
      paddingBlock: `calc((${lineHeight}px - 1lh) / 2 - 1px)`,
      paddingInlineEnd: clusterWidth + 6,
    }),
    ...props.style,
  }

  const expandButton = (
    <TapTargetFullscreenButton
      variant="transparent"
      className="text-muted-foreground"
      ariaLabel={expandName}
      tooltip="Expand"
      tabIndex={auxiliaryControlsTabIndex}
      onClick={() => onExpand()}
    />
  )

  const menuRows: (FieldMenuRowRecord | false)[] = [
    shown.rows.expand && { id: 'expand', icon: <Maximize2Glyph />, label: 'Expand', onSelect: menu.row(onExpand) },
    ...voiceRows(menu, dictation, { ...shown.rows, openAudioSettings: field.openAudioSettings }),
  ]

  const ownPlace = editor?.singleLine ? 'line-editor' : isHero && !isInline ? 'hero' : controls
  const place = controlsHost instanceof Element ? 'host' : ownPlace
  const buttons = (
    <FocusKeeper
      ref={cluster}
      data-writing-controls=""
      data-orvek-tap-dense={flag(dense)}
      data-place={place}
      className="orvek-writing-controls"
    >
      {shown.expand.inline && expandButton}
      <div
        data-orvek-glass-plane=""
        data-shown={flag(coarse || isEngaged || menu.isOpen || dictation.isRunning)}
        className="orvek-writing-plane"
      >
        {isGiven(props.beforeMic) && <div data-pro-textarea-before-mic="">{props.beforeMic}</div>}
        {shown.microphone && (
          <DictationButton dictation={dictation} tabIndex={auxiliaryControlsTabIndex} dense={dense} />
        )}
        {shown.more && (
          <MoreMenu
            isEngaged={isEngaged}
            trigger={
              <TapTargetMoreButton
                variant="transparent"
                tone="muted"
                ariaLabel={moreName}
                tooltip="More"
                tabIndex={auxiliaryControlsTabIndex}
              />
            }
            {...menu.popover}
            rows={menuRows.filter((row) => row !== false)}
            separatorAfterRows={shown.ownItems}
            replaceBody={statistics.panel(menu.close)}
            trailingRows={statistics.menuItems}
            field={field.api}
            Menu={addOns.Menu}
            registry={menuActions !== 'none'}
          />
        )}
      </div>
      {sending.showsButton && (
        <TapSendButton
          sending={sending}
          textRef={elementRef}
          submitText={props.submitText}
          submitIcon={props.submitIcon}
          submitKeyShortcuts={props.submitKeyShortcuts}
        />
      )}
    </FocusKeeper>
  )

  const isRecording = enableVoice && dictation.voice.isRecording
  return (
    <FieldLayout
      props={props}
      id={field.id}
      text={text}
      disabled={disabled}
      isFocused={isFocused}
      onHover={field.setHovered}
      hostMark={field.hostMark}
      placement={placement}
      hasLargeButtons={touchGrow}
      buttonsRest={!sending.showsButton && !isGiven(props.leading)}
      labelPlace={{ rest: 'text' }}
      buttons={
        <>
          {isGiven(props.leading) && shown.reservesBottom && (
            <FocusKeeper
              data-pro-textarea-leading=""
              className={cn('absolute z-2 flex items-center', isHero ? 'start-3 bottom-2' : 'start-1 bottom-1')}
            >
              {props.leading}
            </FocusKeeper>
          )}
          {controlsHost === 'none' ? null : controlsHost ? createPortal(buttons, controlsHost) : buttons}
        </>
      }
      voice={dictation.voice}
      stripClassName={cn(
        isInline
          ? ['bottom-[calc(100%+0.375rem)] start-0', isRecording && 'end-0 border border-border bg-card shadow-sm']
          : [
              'start-2 bottom-2',
              isRecording && ['bg-primary/10 dark:bg-primary/15', props.onSubmit ? 'end-32' : 'end-24'],
            ],
      )}
      below={statistics.bar}
    >
      <span ref={widthProbe} data-field-width-probe="" aria-hidden className="absolute inset-x-0 top-0 invisible h-0" />
      <div
        data-long-run={flag(field.hasLongRun)}
        data-hero={flag(hasFrame && isHero)}
        className={cn('relative', hasFrame && 'orvek-control-textarea-frame', fills && 'h-full')}
      >
        {hasFrame && isGiven(header) && <div data-pro-textarea-header="">{header}</div>}
        {editor ? (
          <HostBoundary what="editor of a writing field">
            {editor.render({
              id: field.id,
              className: cn(
                'orvek-writing-editor',
                isHero && 'orvek-writing-editor-hero',
                editor.singleLine && !props.onSubmit ? 'orvek-writing-editor-side' : 'orvek-writing-editor-below',
                own,
              ),
              style,
              placeholder: floatingLabel ? undefined : props.placeholder,
              disabled,
              onFocus: () => field.setFocused(true),
              onBlur: () => field.setFocused(false),
              onKeyDown: () => field.setHovered(false),
            })}
          </HostBoundary>
        ) : (
          <Textarea
            {...elementProps}
            rows={autoGrow ? Math.max(1, text.split('\n').length) : rows}
            variant={bare || hasFrame ? 'bare' : 'field'}
            hero={isHero}
            joinedBottom={statistics.showsBar}
            reservedInlineEnd={isInline ? clusterWidth + 6 : cornerReserve}
            reservedBlockEnd={hasFrame ? 0 : bottomReserve}
            {...(autoGrow && { 'data-auto-grow': '' })}
            {...(bare && { 'data-keep-inset': '' })}
            fill={fills}
            className={cn(own, fills && 'h-full')}
            style={style}
            {...(hasMenu && { 'aria-keyshortcuts': MENU_SHORTCUTS })}
            onKeyDown={(event) => field.handleKey(event, hasMenu ? menu.openByKeys : undefined)}
          />
        )}
        {hasFrame && isGiven(belowText) && <div data-pro-textarea-below-text="">{belowText}</div>}
        {hasFrame && <div aria-hidden style={{ height: bottomReserve }} />}
      </div>

      {shown.expand.corner && (
        <FocusKeeper data-writing-corner="" className={cn('absolute z-2', isHero ? 'end-2 top-2' : 'end-1 top-1')}>
          {expandButton}
        </FocusKeeper>
      )}
      {expandDialog}
    </FieldLayout>
  )
}

/** What the host's text statistics add to a field. */
function useStatistics(field: WritingField, props: ProTextareaProps, isOffered: boolean) {
  const { TextStats } = field.addOns
  const { enableTextStats = false, defaultShowTextStatsBar = true } = props
  const [wantsBar, setWantsBar] = useState(defaultShowTextStatsBar)
  const [wantsPanel, setWantsPanel] = useState(false)
  useEffect(() => {
    if (enableTextStats && !TextStats) warnMissingAddOn('TextStats')
  }, [enableTextStats, TextStats])

  const Stats = enableTextStats && isOffered ? TextStats : undefined
  const showsBar = Boolean(Stats) && wantsBar
  const guarded = (part: ReactNode) => <HostBoundary what="text statistics">{part}</HostBoundary>
  return {
    showsBar,
    menuItems: Stats && (
      <>
        <hr className="my-1 h-px border-0 bg-border" />
        {guarded(
          <Stats.MenuItems
            showsBar={wantsBar}
            onToggleBar={() => setWantsBar(!wantsBar)}
            onOpenPanel={() => setWantsPanel(true)}
          />,
        )}
      </>
    ),
    closePanel: () => setWantsPanel(false),
    /** Drawn in place of the menu. */
    panel(closeMenu: () => void): ReactNode {
      if (!Stats || !wantsPanel) return null
      return (
        <div className="w-56">
          {guarded(<Stats.Panel text={field.text} onBack={() => setWantsPanel(false)} onClose={closeMenu} />)}
        </div>
      )
    },
    bar: Stats && wantsBar && <div className="max-sm:hidden">{guarded(<Stats.Bar text={field.text} />)}</div>,
  }
}
