/*
 * Wraps the view of a kind in a chat answer and gives it the host's controls, which float at the
 * frame's top right corner or stand in a header row. The frame puts its state into a context; a
 * header row of the same kind reads it there, claims the controls and draws them, and the floating
 * ones go. Asking for the raw data hides the view and puts the data in its place.
 */
import { cn } from '@quendal/design-system/cn'
import { parseJson } from '@quendal/kit/parse-json'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import { KindChatControls } from '@quendal/rich-content/blocks/app-bindings/kinds'
import { KindFullScreenButton, useKindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { useBlockTypeLabel } from '@quendal/rich-content/blocks/header/type-label'
import { BlockMenuDrawnProvider, useBlockMenuDrawn } from '@quendal/rich-content/blocks/menu/contexts'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { type ReactNode, use, useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { KindChatContext, type KindChatState } from './context'
import type { KindChatFullScreen } from './controls'
import { RawData } from './raw-data'
import { useExtraOptions } from './use-options'
import { usePlace } from './use-place'

export interface KindChatFrameProps {
  /** Nothing leaves the children as they are. */
  kind?: string | null
  /** The value has arrived. */
  settled: boolean
  /** The value as JSON. */
  source?: string
  /** Offers full screen among the controls. */
  fullScreenInMenu?: boolean
  children?: ReactNode
}

/** Around the view of a kind in a chat answer: gives it the controls that the host has for kinds in chat. */
export function KindChatFrame(props: KindChatFrameProps) {
  const hasControls = useHasAppBinding('KindChatControls')
  // The context is set to null here too, or a view without controls inside another frame would
  // read the outer frame's state.
  return props.kind && hasControls ? (
    <Frame {...props} kind={props.kind} />
  ) : (
    <KindChatContext value={null}>{props.children}</KindChatContext>
  )
}

function valueOfSource(source: string | undefined): unknown {
  // Text that doesn't parse becomes the value itself, which RawData recognises by comparing value
  // with source. A parsed null is kept, since only undefined counts as no JSON.
  const value = source === undefined ? undefined : parseJson(source)
  return value === undefined ? source : value
}

function useFullScreenEntry(isOffered: boolean): KindChatFullScreen | undefined {
  const { available, active, headerCloses, open, close } = useKindFullScreen()
  // While full screen is active, the entry is offered only if headerCloses is set, and its run
  // then closes instead of opening.
  const isPossible = isOffered && available && (!active || headerCloses)
  return useMemo(
    () => (isPossible ? { active, run: active ? close : open } : undefined),
    [isPossible, active, open, close],
  )
}

function Frame(props: KindChatFrameProps & { kind: string }) {
  const { kind, settled, source, fullScreenInMenu = false, children } = props
  // Held in state rather than in a ref, so that the hooks that need the element run again once it
  // is mounted.
  const [frame, setFrame] = useState<HTMLDivElement | null>(null)
  const [showsRaw, setShowsRaw] = useState(false)
  const [hasRow, setHasRow] = useState(false)
  const value = useMemo(() => valueOfSource(source), [source])
  const fullScreen = useFullScreenEntry(fullScreenInMenu)
  const isFullScreen = useKindFullScreen().active

  const drawsMenu = useUnifiedBlocks()
  const isMenuDrawn = useBlockMenuDrawn()
  // Without unified blocks the hook gets no frame, so it gathers no options and claim is
  // undefined.
  const { extraOptions, claim } = useExtraOptions({ frame: drawsMenu ? frame : null, settled, isMenuDrawn })
  // RawData lists the extra options itself, so the frame claims them while the data is shown. The
  // release that claim answers serves as the effect's cleanup.
  useEffect(() => (showsRaw ? claim?.() : undefined), [showsRaw, claim])

  const state = useMemo<KindChatState>(
    () => ({
      kind,
      value,
      fullScreen,
      extraOptions,
      claimExtraOptions: claim,
      // A row calls this again whenever the state is rebuilt, which is harmless: hasRow is already
      // true and stays so while the frame is mounted.
      claimRow: () => setHasRow(true),
      showRaw: () => setShowsRaw(true),
    }),
    [kind, value, fullScreen, extraOptions, claim],
  )
  // With the raw data shown, the floating box remains only in full screen, where it holds the exit
  // button without the controls.
  const floats = settled && !hasRow && (!showsRaw || isFullScreen)
  const place = usePlace(floats && !showsRaw ? frame : null)

  // The view stays mounted under hidden while the data is shown, so what was typed in it survives.
  // Its wrapper drops the "contents" class then, as a display of its own could override hidden.
  return (
    <KindChatContext value={state}>
      <BlockMenuDrawnProvider drawn={drawsMenu}>
        <div
          ref={setFrame}
          data-kind-chat={kind}
          data-kind-chat-edges="rules"
          className={cn('relative my-3', !showsRaw && 'border-border border-y')}
        >
          {showsRaw && (
            <RawData
              {...{ kind, source, value }}
              options={drawsMenu ? extraOptions : []}
              onBack={() => setShowsRaw(false)}
            />
          )}
          <div className={showsRaw ? undefined : 'contents'} hidden={showsRaw}>
            {children}
          </div>
          {floats && (
            <div
              data-kind-chat-floating={kind}
              data-kind-chat-place={place}
              data-kind-chat-full-screen={fullScreen && !fullScreen.active ? '' : undefined}
              className="absolute top-0 right-0 z-10 flex -translate-y-1/2 items-center gap-1"
            >
              {!showsRaw && (
                <KindChatControls
                  {...controlsOf(state)}
                  form="floating"
                  fullScreen={isFullScreen ? undefined : fullScreen}
                />
              )}
              {isFullScreen && <KindFullScreenButton />}
            </div>
          )}
        </div>
      </BlockMenuDrawnProvider>
    </KindChatContext>
  )
}

/**
 * claimRow is between the frame and its header row and isn't handed to the host's controls;
 * showRaw reaches them as onRawData.
 */
function controlsOf({ claimRow, showRaw, ...state }: KindChatState) {
  return { ...state, onRawData: showRaw }
}

interface HeaderRowProps {
  kind: string
  label?: string
  children?: ReactNode
}

/** A view's header row. In a frame for the same kind the controls move into it. */
export function KindChatHeaderRow(props: HeaderRowProps) {
  const state = use(KindChatContext)
  // Outside of any frame, or in a frame for another kind, the row is just its children: a "chart"
  // row in a "quiz" frame leaves the controls floating.
  return state?.kind === props.kind ? <ControlsRow {...props} state={state} /> : props.children
}

function ControlsRow({ kind, label, children, state }: HeaderRowProps & { state: KindChatState }) {
  const { claimRow } = state
  // Before the page is painted, or the floating controls would be seen for a moment.
  useLayoutEffect(() => claimRow(), [claimRow])
  const typeLabel = useBlockTypeLabel(kind)
  const isUnified = useUnifiedBlocks()
  // A label that is given wins, even an empty one; without it the kind's name is shown only where
  // blocks are unified.
  return (
    <KindChatControls {...controlsOf(state)} form="row" label={label ?? (isUnified ? typeLabel : undefined)}>
      {children}
    </KindChatControls>
  )
}
