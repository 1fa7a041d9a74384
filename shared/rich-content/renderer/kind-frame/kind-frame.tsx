/*
 * Draws the frame around a kind's view: a header with its label, and actions for copying, controls
 * and view tools. The registry's schema becomes controls over the block's text, and these join the
 * actions given from outside. The frame shows them in its own header until a view inside claims
 * them through BlockHostProvider. In a chat with unified blocks the frame adds no actions of its
 * own, and its controls slot is drawn as an anchor only.
 */
import { CopyGlyph } from '@quendal/icons/glyphs'
import { parseJson } from '@quendal/kit/parse-json'
import {
  BlockControlsSlot,
  DisabledControlsSlot,
  useBlockControls,
  useBlockEdit,
  useBlockEditOffered,
  useControlsOwnership,
} from '@quendal/rich-content/artifacts/fields'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import { KindViewTools } from '@quendal/rich-content/blocks/app-bindings/kinds'
import { BlockHostProvider, useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { useBlockLabelPending } from '@quendal/rich-content/blocks/claims/block-label'
import { KindFullScreen, KindFullScreenButton } from '@quendal/rich-content/blocks/full-screen'
import { BlockHeaderRowBase } from '@quendal/rich-content/blocks/header/block-header-row'
import { useBlockTypeLabel } from '@quendal/rich-content/blocks/header/type-label'
import { BlockMenuDrawnProvider, BlockMenuOptionsProvider } from '@quendal/rich-content/blocks/menu/contexts'
import { useBlockMenuRow } from '@quendal/rich-content/blocks/menu/scope'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts'
import { kindRegistry } from '@quendal/rich-content/kinds/registries'
import { useKindVersion } from '@quendal/rich-content/kinds/registries/use-kind-version'
import { useBlockPresentation } from '@quendal/rich-content/renderer/presentation'
import { type ReactNode, useEffect, useMemo, useState } from 'react'
import { KindChatFrame } from '../../blocks/kind-chat'
import { CopySourceButton, copyExactSource } from './copy-source'
import { kindControls } from './kind-controls'

interface KindFrameProps {
  /** Whose label and fields the frame offers; nothing leaves the view without them. */
  kind: string | undefined
  /** Whose controls a chat shows. */
  chatKind: string | undefined
  /** The value doesn't change any more. */
  settled: boolean
  /** The block's text. */
  source: string
  children: ReactNode
}

/** The kind's fields, as a way to change its text. Its schema is read once somebody can use it. */
function useKindControls(kind: string | undefined, settled: boolean) {
  const version = useKindVersion(kind)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the version tells that more is known of the kind.
  const schema = useMemo(() => (kind ? kindRegistry.getSchema(kind) : undefined), [kind, version])
  // kindControls works on named fields, so a schema with a root gets no definition and, through
  // isOffered, no place held for one.
  const definition = useMemo(() => (schema && !schema.root ? kindControls(schema) : undefined), [schema])
  const isUnified = useUnifiedBlocks()
  // True already while the schema is unknown, so that the place for the controls is held from the
  // start. It turns false if the schema arrives with a root.
  const isOffered = useBlockEditOffered() && isUnified && !schema?.root && kind !== undefined
  const blockEdit = useBlockEdit()
  // Dropping the edit until the value settles also takes away the controls and the source returned
  // below.
  const edit = settled ? blockEdit : undefined
  // Without an edit or an offer nobody could use the schema, so it isn't requested. Once it is
  // known this turns false and the effect asks no more.
  const isWanted = kind !== undefined && !schema && (edit !== undefined || isOffered)
  useEffect(() => {
    if (isWanted && kind) kindRegistry.requestSchema(kind)
  }, [isWanted, kind])
  // A hook can't be skipped, so it also runs with an empty text when there is no edit; its result
  // is then left out of the answer.
  const controls = useBlockControls(definition, edit?.source ?? '', edit)
  const ownership = useControlsOwnership()
  return {
    controls: edit ? controls : undefined,
    /** Holds the place while the value can't be changed. */
    isOffered,
    source: edit?.source,
    label: useBlockTypeLabel(schema?.kind ?? kind),
    Ownership: ownership.Provider,
    isOwnedBelow: isUnified && ownership.owned,
  }
}

/** Around the view of a kind: says what it is, and offers what can be done with any value of a kind. */
export function KindFrame({ kind, chatKind, settled, source, children }: KindFrameProps) {
  const isUnified = useUnifiedBlocks()
  const presentation = useBlockPresentation('', kind)
  const { controls, isOffered, source: exact, label, Ownership, isOwnedBelow } = useKindControls(kind, settled)
  const { actions: given } = useBlockActions()
  // For good: a view that loads something anew gives up its claim for that time, and the actions would jump up here.
  const [isClaimed, setClaimed] = useState(false)
  const isLabelPending = useBlockLabelPending()
  const isInChat = useHasAppBinding('KindChatControls')
  const hasViewTools = useHasAppBinding('KindViewTools')

  // The row exists only while the value can be changed, since both the controls and the exact
  // source come from the edit.
  useBlockMenuRow(
    controls &&
      exact !== undefined && {
        id: 'copy',
        label: 'Copy block',
        icon: CopyGlyph,
        host: true,
        // The promise can be dropped, because copyExactSource tells of a failed copy itself.
        run: () => void copyExactSource(exact),
      },
  )

  const reason = settled ? 'This shape has no settings to change' : 'Controls open when the answer finishes'
  // Draws nothing when a view below owns the controls, otherwise the live slot, and failing that a
  // disabled one where controls are offered. It is used twice: in full among the actions, and as
  // an anchor only in a chat.
  const slotOf = (anchorOnly: boolean) => {
    if (isOwnedBelow) return null
    if (controls) return <BlockControlsSlot host controls={controls} title={label} anchorOnly={anchorOnly} />
    return isOffered ? <DisabledControlsSlot pending={!settled} reason={reason} anchorOnly={anchorOnly} /> : null
  }
  const sitsInChatHeader = isInChat && isUnified && kind !== undefined
  // An offer counts as well, so the copy button can stand there switched off before the controls
  // exist.
  const hasControls = controls !== undefined || isOffered
  // Parsed only once the value is settled and view tools are bound, which spares parsing a growing
  // text at each change. A text that is no JSON gives undefined, and the tools then get the source
  // itself.
  const value = useMemo(
    () => (settled && hasViewTools ? parseJson(source) : undefined),
    [settled, hasViewTools, source],
  )
  // False in the chat header case, which React draws as nothing, so the actions are then just the
  // given ones.
  const own = !sitsInChatHeader && (
    <>
      {hasControls && given && <CopySourceButton source={controls && exact} />}
      {slotOf(false)}
      {kind && settled && hasViewTools && !isInChat && <KindViewTools kind={kind} value={value ?? source} />}
    </>
  )
  const actions = (
    <>
      {given}
      {own}
    </>
  )

  const saysKind = kind !== undefined && !isLabelPending && presentation?.title_fallback !== 'none'
  // In a chat the header row is left out when no actions were given and the frame has none to put
  // there. KindChatFrame is then told to offer the full screen in its menu, as the button in the
  // row is gone too.
  const isBare = isInChat && !given && (sitsInChatHeader || !hasControls)
  return (
    <BlockMenuOptionsProvider value={isUnified ? presentation : undefined}>
      <KindFullScreen title={label}>
        {saysKind && !isBare && (
          <BlockMenuDrawnProvider drawn={isInChat}>
            <BlockHeaderRowBase
              look="label"
              title={label}
              className="mb-2"
              markers={{
                'data-kind-header': kind,
                'data-kind-controls': controls && !sitsInChatHeader ? kind : undefined,
              }}
              hostActions={!isClaimed && actions}
              fullScreen={<KindFullScreenButton />}
            />
          </BlockMenuDrawnProvider>
        )}
        {sitsInChatHeader && slotOf(true)}
        <BlockHostProvider
          renderActions={() => actions}
          onClaimedChange={(isClaimedNow) => isClaimedNow && setClaimed(true)}
        >
          <Ownership>
            <KindChatFrame
              kind={isInChat ? (kind ?? chatKind) : undefined}
              settled={settled}
              source={source}
              fullScreenInMenu={saysKind && isBare}
            >
              {children}
            </KindChatFrame>
          </Ownership>
        </BlockHostProvider>
      </KindFullScreen>
    </BlockMenuOptionsProvider>
  )
}
