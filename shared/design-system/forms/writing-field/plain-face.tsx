/*
 * Draws a textarea or a host's editor together with its dictation, menu, expand and send buttons.
 * PlainFace runs the hooks in a needed order: the menu, then the controls that take it, then the
 * statistics that take what the controls show. The text and the buttons get those results as props
 * and share one menu state, so a key in the text and a press on More open the same popover. The
 * dialog for expanding comes from the caller and is only placed here.
 */
import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Textarea } from '@quendal/design-system/control-textarea'
import { boundsStyle } from '@quendal/design-system/textarea/auto-grow'
import { Maximize2Glyph } from '@quendal/icons/glyphs'
import { TapTargetFullscreenButton } from '@quendal/tap-target'
import type { CSSProperties, ReactNode } from 'react'
import { createPortal } from 'react-dom'
import { FieldLayout } from './layout/field-layout'
import { FocusKeeper } from './layout/focus-keeper'
import { splitPlacementClasses } from './layout/placement-classes'
import { type PlainControls, usePlainControls } from './layout/use-plain-controls'
import { MoreMenu } from './menu/more-menu'
import { type FieldMenu, useFieldMenu, voiceRows } from './menu/use-field-menu'
import { type TextStatistics, useTextStatistics } from './menu/use-text-statistics'
import { MENU_SHORTCUTS } from './sending/composer-keys'
import { TapSendButton } from './sending/tap-send-button'
import { HostEditor } from './text/host-editor'
import type { ProTextareaProps } from './types'
import type { WritingField } from './use-writing-field'
import { DictationButton } from './voice/dictation-button'

/**
 * Matches whole class names between spaces or the ends of the string: "p-2 flex-1" matches,
 * "md:flex-1" does not. Without the g flag, test() keeps no position between calls, so sharing the
 * constant does no harm.
 */
const FILLS = /(^|\s)(h-full|h-dvh|flex-1|grow|inset-0|min-h-0)(\s|$)/

interface PlainFaceProps {
  field: WritingField
  props: ProTextareaProps
  /**
   * The caller keeps whether it is open; onExpand asks for that to change.
   */
  expandDialog: ReactNode
  onExpand(): void
}

/** A long text with its buttons over its end, or below it. */
export function PlainFace({ field, props, expandDialog, onExpand }: PlainFaceProps) {
  const { controlsHost, leading } = props
  // The arrow names statistics before that constant is set. This works because it runs only when
  // the menu closes, after the draw is done; calling close during this draw, above that line,
  // would throw. Closing also drops the statistics panel, so the next opening starts at the menu.
  const menu = useFieldMenu(field.elementRef, () => statistics.closePanel())
  const controls = usePlainControls(props, field, menu)
  const { shown, isInline, isHero } = controls
  // ownItems decides two things that must agree: whether statistics are offered at all, and
  // whether a separator follows the field's own rows.
  const statistics = useTextStatistics(field, props, shown.ownItems)
  // Made apart from the layout because it has three possible places: over the text, through a
  // portal in the caller's controlsHost, or nowhere when that is 'none'.
  const buttons = (
    <PlainButtons
      field={field}
      props={props}
      controls={controls}
      menu={menu}
      statistics={statistics}
      onExpand={onExpand}
    />
  )
  const { voice } = field.dictation
  // The placement classes go to the outer layout and the rest to the text element, so that neither
  // gets the other's.
  const { placement, own } = splitPlacementClasses(props.className)
  return (
    <FieldLayout
      props={props}
      field={field}
      placement={placement}
      hasLargeButtons={controls.touchGrow}
      buttonsRest={!field.sending.showsButton && !isGiven(leading)}
      labelPlace={{ rest: 'text' }}
      buttons={
        <>
          {isGiven(leading) && shown.reservesBottom && (
            <FocusKeeper
              data-pro-textarea-leading=""
              className={cn('absolute z-2 flex items-center', isHero ? 'start-3 bottom-2' : 'start-1 bottom-1')}
            >
              {leading}
            </FocusKeeper>
          )}
          {controlsHost === 'none' ? null : controlsHost ? createPortal(buttons, controlsHost) : buttons}
        </>
      }
      stripClassName={stripClass(props, isInline, voice.isRecording)}
      below={statistics.bar}
    >
      <span
        ref={controls.room.widthProbe}
        data-field-width-probe=""
        aria-hidden
        className="absolute inset-x-0 top-0 invisible h-0"
      />
      <PlainText
        field={field}
        props={props}
        controls={controls}
        menu={menu}
        className={own}
        joinedBottom={statistics.showsBar}
      />
      {shown.expand.corner && (
        <FocusKeeper data-writing-corner="" className={cn('absolute z-2', isHero ? 'end-2 top-2' : 'end-1 top-1')}>
          <ExpandButton props={props} onExpand={onExpand} />
        </FocusKeeper>
      )}
      {expandDialog}
    </FieldLayout>
  )
}

/**
 * Places the dictation strip. An inline field has it above itself, and it stretches to the end
 * only while recording. Otherwise it lies in the bottom corner, and while recording it ends at
 * end-32 with onSubmit or end-24 without, which leaves more room at the end when the field can
 * send. Recording counts only where voice is enabled.
 */
function stripClass({ enableVoice = true, onSubmit }: ProTextareaProps, isInline: boolean, isVoiceOn: boolean): string {
  const isRecording = enableVoice && isVoiceOn
  return isInline
    ? cn('bottom-[calc(100%+0.375rem)] start-0', isRecording && 'end-0 border border-border bg-card shadow-sm')
    : cn('start-2 bottom-2', isRecording && ['bg-primary/10 dark:bg-primary/15', onSubmit ? 'end-32' : 'end-24'])
}

interface PlainPartProps {
  field: WritingField
  props: ProTextareaProps
  controls: PlainControls
  /**
   * The same object for text and buttons: a second useFieldMenu would have its own open state, and
   * the keys would then open nothing visible.
   */
  menu: FieldMenu
}

interface PlainTextProps extends PlainPartProps {
  /**
   * What is left of the caller's className once the placement classes are taken out.
   */
  className: string
  /** Something stands right below. */
  joinedBottom: boolean
}

/** The text, with what the caller puts above and below it. */
function PlainText({ field, props, controls, menu, className, joinedBottom }: PlainTextProps) {
  const { bare, editor, autoGrow, header, belowText } = props
  const { isHero, isInline, room, shown, reserves } = controls
  // autoGrow wins over filling, as a height cannot follow both the text and the parent. An absent
  // class name becomes the word "undefined" in the joined string, which matches nothing.
  const fills = !autoGrow && FILLS.test(`${props.className} ${props.wrapperClassName}`)
  // With a frame, the outer div takes over the look and the textarea turns bare. The room for the
  // buttons moves too: a bottom reserve of 40 is normally kept inside the textarea, but here the
  // textarea reserves 0 and an empty div of height 40 closes the frame, below belowText. An editor
  // or a bare field gets no frame, and so neither header nor belowText.
  const hasFrame = (isGiven(header) || isGiven(belowText)) && !editor && !bare
  // Without a drawn More button there is nothing to open, so the shortcut is then neither
  // announced nor handled.
  const hasMenu = shown.more && props.controlsHost !== 'none'
  // Later spreads win, so the caller's style can override the bounds and the padding. Inline
  // padding centres one line in the measured height: with lineHeight 36 and 1lh of 20px, (36 - 20)
  // / 2 - 1 gives 7px above and below.
  const style: CSSProperties = {
    ...boundsStyle({ minHeight: room.minHeight, maxHeight: props.maxHeight }),
    ...(isInline && {
      paddingBlock: `calc((${room.lineHeight}px - 1lh) / 2 - 1px)`,
      paddingInlineEnd: reserves.end,
    }),
    ...props.style,
  }
  // Under autoGrow the rows follow the line breaks: an empty text splits into one piece and gets 1
  // row, "a\nb" gets 2, and a trailing break counts as a further row.
  return (
    <div
      data-long-run={flag(field.hasLongRun)}
      data-hero={flag(hasFrame && isHero)}
      className={cn('relative', hasFrame && 'orvek-control-textarea-frame', fills && 'h-full')}
    >
      {hasFrame && isGiven(header) && <div data-pro-textarea-header="">{header}</div>}
      {editor ? (
        <HostEditor
          editor={editor}
          field={field}
          className={cn(
            'orvek-writing-editor',
            isHero && 'orvek-writing-editor-hero',
            editor.singleLine && !props.onSubmit ? 'orvek-writing-editor-side' : 'orvek-writing-editor-below',
            className,
          )}
          style={style}
          placeholder={props.floatingLabel ? undefined : props.placeholder}
        />
      ) : (
        <Textarea
          {...field.elementProps}
          rows={autoGrow ? Math.max(1, field.text.split('\n').length) : props.rows}
          variant={bare || hasFrame ? 'bare' : 'field'}
          hero={isHero}
          joinedBottom={joinedBottom}
          reservedInlineEnd={reserves.end}
          reservedBlockEnd={hasFrame ? 0 : reserves.bottom}
          {...(autoGrow && { 'data-auto-grow': '' })}
          {...(bare && { 'data-keep-inset': '' })}
          fill={fills}
          className={cn(className, fills && 'h-full')}
          style={style}
          {...(hasMenu && { 'aria-keyshortcuts': MENU_SHORTCUTS })}
          onKeyDown={(event) => field.handleKey(event, hasMenu ? menu.openByKeys : undefined)}
        />
      )}
      {hasFrame && isGiven(belowText) && <div data-pro-textarea-below-text="">{belowText}</div>}
      {hasFrame && <div aria-hidden style={{ height: reserves.bottom }} />}
    </div>
  )
}

interface PlainButtonsProps extends PlainPartProps {
  /**
   * Needed here for the menu's rows and panel; PlainFace draws the bar itself.
   */
  statistics: TextStatistics
  onExpand(): void
}

function PlainButtons({ field, props, controls, menu, statistics, onExpand }: PlainButtonsProps) {
  // By default these buttons are out of the Tab order. Their acts remain within reach through the
  // menu that the keys open, which has rows for them.
  const { controlsHost, editor, beforeMic, auxiliaryControlsTabIndex = -1 } = props
  const { dictation, sending, elementRef, openAudioSettings } = field
  const { room, shown } = controls
  // The first match wins: a one-line editor, then a hero that is not inline, then whatever the
  // controls chose. A controlsHost element overrides all three with 'host' below.
  const ownPlace = editor?.singleLine
    ? 'line-editor'
    : controls.isHero && !controls.isInline
      ? 'hero'
      : controls.controls
  // Every row goes through menu.row, so the menu is closed before the act runs, and choosing
  // Expand does not leave the popover open under the dialog.
  return (
    <FocusKeeper
      ref={room.cluster.ref}
      data-writing-controls=""
      data-orvek-tap-dense={flag(room.dense)}
      data-place={controlsHost instanceof Element ? 'host' : ownPlace}
      className="orvek-writing-controls"
    >
      {shown.expand.inline && <ExpandButton props={props} onExpand={onExpand} />}
      <div data-orvek-glass-plane="" data-shown={flag(controls.showsPlane)} className="orvek-writing-plane">
        {isGiven(beforeMic) && <div data-pro-textarea-before-mic="">{beforeMic}</div>}
        {shown.microphone && (
          <DictationButton dictation={dictation} tabIndex={auxiliaryControlsTabIndex} dense={room.dense} />
        )}
        {shown.more && (
          <MoreMenu
            {...menu.popover}
            isEngaged={controls.isEngaged}
            label={props.auxiliaryControlsLabel}
            tabIndex={auxiliaryControlsTabIndex}
            rows={[
              shown.rows.expand && {
                id: 'expand',
                icon: <Maximize2Glyph />,
                label: 'Expand',
                onSelect: menu.row(onExpand),
              },
              ...voiceRows(menu, dictation, { ...shown.rows, openAudioSettings }),
            ]}
            separatorAfterRows={shown.ownItems}
            replaceBody={statistics.panel(menu.close)}
            trailingRows={statistics.menuItems}
            field={field.api}
            Menu={field.addOns.Menu}
            registry={props.menuActions !== 'none'}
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
}

function ExpandButton({ props, onExpand }: { props: ProTextareaProps; onExpand(): void }) {
  const { auxiliaryControlsLabel: label, auxiliaryControlsTabIndex = -1 } = props
  // With the label "Notes" the button is called "Expand Notes", which tells several fields on a
  // page apart, while the tooltip stays "Expand". The arrow keeps the click event from reaching
  // onExpand.
  return (
    <TapTargetFullscreenButton
      variant="transparent"
      className="text-muted-foreground"
      ariaLabel={label ? `Expand ${label}` : 'Expand'}
      tooltip="Expand"
      tabIndex={auxiliaryControlsTabIndex}
      onClick={() => onExpand()}
    />
  )
}
