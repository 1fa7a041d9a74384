import { Button } from '@quendal/design-system/control-button'
import { IconButton } from '@quendal/design-system/icon-button'
import { DownloadGlyph, ExternalLinkGlyph, UploadGlyph } from '@quendal/icons/glyphs'
import { downloadFile } from '@quendal/kit/download'
import { useIsMobile } from '@quendal/kit/media-query'
import { toast } from '@quendal/kit/notify'
import { parseJson } from '@quendal/kit/parse-json'
import { isFiniteNumber, textFieldOf } from '@quendal/kit/unknown-value'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { KindFullScreenButton } from '@quendal/rich-content/blocks/full-screen/full-screen-button'
import { BlockHeaderRow } from '@quendal/rich-content/blocks/header/block-header-row'
import { BlockMenuDrawnProvider } from '@quendal/rich-content/blocks/menu/contexts'
import { MenuButton } from '@quendal/rich-content/blocks/menu/menu-button'
import { useBlockMenuOverflowRows } from '@quendal/rich-content/blocks/menu/overflow-rows'
import { BLOCK_MENU_ROW_ORDER, type BlockMenuRow } from '@quendal/rich-content/blocks/menu/rows'
import { useBlockMenuRows } from '@quendal/rich-content/blocks/menu/scope'
import { openInCanvasInertProps, useCanvasPresentation, useOpenInCanvas } from '@quendal/rich-content/canvas'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import { type ReactNode, useState } from 'react'
import { pickTextFile } from '../pick-text-file'

interface HeaderMenuItem extends MenuItem {
  /** Its place in the menu of the block around. */
  readonly row?: BlockMenuRow['id']
  action(): unknown
}

interface BlockHeaderWrapperProps {
  title: string
  description?: string
  /** Stand under the description. */
  controls?: ReactNode
  children?: ReactNode
  canvasType?: string
  canvasData?: unknown
  /** Also says where the block comes from: `artifactId`, `messageId`, `conversationId`, `artifactIndex`. */
  canvasMetadata?: Readonly<Record<string, unknown>>
  taskId?: string
  /** What is saved as a JSON file. */
  exportData?: unknown
  /** The file's name without ".json". */
  exportFilename?: string
  /** Answers whether it could take the value of such a file. */
  onDataImport?(data: unknown): boolean
  /** Stand among the header's buttons, where there is room. */
  extraActions?: ReactNode
  extraMenuItems?: readonly HeaderMenuItem[]
}

const JSON_TYPE = 'application/json'

const rowOf = (item: HeaderMenuItem): BlockMenuRow | false => {
  const { row, label, icon, disabled, description, hidden, action } = item
  if (hidden || !row || !BLOCK_MENU_ROW_ORDER.includes(row)) return false
  return {
    id: row,
    label,
    run: () => void action(),
    ...(icon && { icon }),
    ...(disabled && { disabled }),
    ...(description && { reason: description }),
  }
}

async function importFile(take: (data: unknown) => boolean): Promise<void> {
  try {
    const text = await pickTextFile(`.json,${JSON_TYPE}`)
    if (text === undefined) return
    const data = parseJson(text)
    if (data === undefined) console.error('BlockHeaderWrapper: failed to parse imported JSON file')
    else if (take(data)) return
  } catch (failure) {
    console.error('BlockHeaderWrapper: the file could not be read', failure)
  }
  toast.error('Upload failed', { description: 'Check the file format' })
}

/** A block's frame whose header saves and loads the block's value, opens it in the canvas, and has a menu. */
export function BlockHeaderWrapper(props: BlockHeaderWrapperProps) {
  const { title, description, controls, children, extraActions, extraMenuItems = [] } = props
  const { exportData, exportFilename = 'export', onDataImport } = props
  const isUnified = useUnifiedBlocks()
  const isMobile = useIsMobile()
  const isInCanvas = useCanvasPresentation() !== null
  const { actions, selected } = useBlockActions()
  const canvas = useCanvasAction(props)
  const rows = extraMenuItems.map(rowOf)
  useBlockMenuRows(rows)

  const importData = onDataImport && (() => importFile(onDataImport))
  const saveData =
    exportData === undefined
      ? undefined
      : () => downloadFile(`${exportFilename}.json`, JSON.stringify(exportData, null, 2), JSON_TYPE)

  // Those of the block's own menu aren't offered twice.
  const ownItems = extraMenuItems.filter((item, index) => !item.hidden && !(isUnified && rows[index]))
  const item = (key: string, label: string, icon: MenuItem['icon'], action: (() => unknown) | undefined): MenuItem[] =>
    action ? [{ key, label, icon, action, showToast: false }] : []
  const allItems = [
    ...item('import', 'Import from JSON', UploadGlyph, importData),
    ...item('save', 'Save as JSON', DownloadGlyph, saveData),
    ...extraMenuItems.filter(({ hidden }) => !hidden),
    ...item('canvas', 'Open Canvas', ExternalLinkGlyph, canvas?.open).map((open) => ({
      ...open,
      ...(canvas?.disabledReason && { disabled: true, description: canvas.disabledReason }),
    })),
  ]
  return (
    <div data-block-frame="header-wrapper" data-selected={selected ? '' : undefined} className="w-full">
      <BlockMenuDrawnProvider drawn={isMobile && allItems.length > 0}>
        <BlockHeaderRow
          title={title}
          titleAs="h1"
          hostActions={actions}
          fullScreen={(isUnified ? !isInCanvas : canvas) && <KindFullScreenButton />}
          actions={
            isMobile ? (
              <WholeMenu items={allItems} />
            ) : (
              <>
                {importData && <IconButton icon={UploadGlyph} tooltip="Import from JSON file" onClick={importData} />}
                {saveData && <IconButton icon={DownloadGlyph} tooltip="Save as JSON file" onClick={saveData} />}
                {extraActions}
                {canvas && (
                  <IconButton
                    icon={ExternalLinkGlyph}
                    aria-label="Open Canvas"
                    tooltip={canvas.disabledReason ?? 'Open Canvas'}
                    onClick={canvas.open}
                    {...openInCanvasInertProps(canvas)}
                  />
                )}
                <OptionsMenu items={ownItems} />
              </>
            )
          }
        />
      </BlockMenuDrawnProvider>
      {description && <Description text={description} />}
      {controls}
      {children}
    </div>
  )
}

/** The only menu of a narrow header: it also has what is offered for the block around. */
function WholeMenu({ items }: { items: readonly MenuItem[] }) {
  const { rows, collect } = useBlockMenuOverflowRows(false)
  return <OptionsMenu items={[...items, ...rows]} onPress={(button) => collect(button, items)} />
}

interface OptionsMenuProps {
  items: readonly MenuItem[]
  onPress?(button: HTMLElement): void
}

const OptionsMenu = ({ items, onPress }: OptionsMenuProps) =>
  items.length > 0 && (
    <MenuButton
      label="More options"
      title="Options"
      items={items}
      markers={{}}
      onPress={(button) => {
        onPress?.(button)
        return true
      }}
    />
  )

/** Nothing where there is no canvas, or nothing to open in it. */
function useCanvasAction({ title, canvasType, canvasData, canvasMetadata, taskId }: BlockHeaderWrapperProps) {
  const { available, disabledReason, openInCanvas } = useOpenInCanvas()
  if (!available || !canvasType || canvasData == null) return undefined
  const textOf = (name: string) => textFieldOf(canvasMetadata, name) || undefined
  const place = canvasMetadata?.artifactIndex
  return {
    disabledReason,
    open: () =>
      openInCanvas({
        blockType: canvasType,
        title,
        data: canvasData,
        artifactId: textOf('artifactId'),
        messageId: textOf('messageId') ?? textOf('sourceMessageId'),
        conversationId: textOf('conversationId'),
        ...(isFiniteNumber(place) && { artifactIndex: place }),
        taskId,
        metadata: canvasMetadata,
      }),
  }
}

function Description({ text }: { text: string }) {
  const [isWhole, setWhole] = useState(false)
  return (
    <Button
      variant="quiet"
      placement="row"
      aria-expanded={isWhole}
      className="w-full"
      onClick={() => setWhole(!isWhole)}
    >
      <span className="sr-only">{`${isWhole ? 'Collapse' : 'Expand'} description: `}</span>
      <span className={isWhole ? 'whitespace-normal text-start' : 'truncate'}>
        <RichContentInline source={text} links="text" />
      </span>
    </Button>
  )
}
