/*
 * Lays out the explorer's prefix field and its icon buttons. It holds no state: the prefix comes
 * in as a prop and goes back through onIgnorePrefix at each change, and each button calls a
 * callback. Three of them share open and differ in the dialog they name.
 */
import { Field } from '@quendal/design-system/fields'
import {
  BookmarkGlyph,
  BookOpenGlyph,
  BracketsGlyph,
  CopyGlyph,
  DownloadGlyph,
  Link2Glyph,
  RefreshCwGlyph,
  SettingsGlyph,
} from '@quendal/icons/glyphs'
import type { ComponentType } from 'react'
import { SubbarButton, SubbarDivider } from '../viewer/bars'

/**
 * Names the dialog that a button asks for; whoever supplies open decides how it is shown.
 */
export type ExplorerDialog = 'object' | 'save' | 'saved' | 'manage'

interface ExplorerToolbarProps {
  ignorePrefix: string
  onIgnorePrefix(prefix: string): void
  /**
   * True while the path is just "data". Copying the access path and saving are then disabled, as
   * there is no way to record yet; the path object can still be opened.
   */
  isAtTop: boolean
  hasSavedPaths: boolean
  open(dialog: ExplorerDialog): void
  copyPath(): void
  copyJson(): void
  exportSavedPaths(): void
  reset(): void
}

const PREFIX_NAME = 'Path prefix to ignore when copying path objects'

export function ExplorerToolbar(props: ExplorerToolbarProps) {
  const { ignorePrefix, onIgnorePrefix, isAtTop, hasSavedPaths, open } = props
  return (
    <>
      <Field
        size="strip"
        className="w-28"
        placeholder="Ignore prefix"
        aria-label={PREFIX_NAME}
        title={PREFIX_NAME}
        value={ignorePrefix}
        onChange={({ currentTarget }) => onIgnorePrefix(currentTarget.value)}
      />
      <Tool label="Copy path object" Icon={BracketsGlyph} onClick={() => open('object')} />
      <Tool label="Copy access path" Icon={Link2Glyph} disabled={isAtTop} onClick={props.copyPath} />
      <Tool label="Copy JSON" Icon={CopyGlyph} onClick={props.copyJson} />
      <SubbarDivider />
      <Tool label="Save current path" Icon={BookmarkGlyph} disabled={isAtTop} onClick={() => open('save')} />
      <Tool label="View saved paths" Icon={BookOpenGlyph} onClick={() => open('saved')} />
      <Tool
        label="Export all saved paths"
        Icon={DownloadGlyph}
        disabled={!hasSavedPaths}
        onClick={props.exportSavedPaths}
      />
      <Tool label="Manage saved paths" Icon={SettingsGlyph} onClick={() => open('manage')} />
      <SubbarDivider />
      <Tool label="Reset" Icon={RefreshCwGlyph} onClick={props.reset} />
    </>
  )
}

interface ToolProps {
  label: string
  Icon: ComponentType<{ className?: string }>
  disabled?: boolean
  onClick(): void
}

/**
 * The button has no text, so the label serves as both its accessible name and its tooltip. The
 * remaining props, disabled and onClick, go to SubbarButton as they are.
 */
const Tool = ({ label, Icon, ...button }: ToolProps) => (
  <SubbarButton aria-label={label} title={label} {...button}>
    <Icon className="size-3" />
  </SubbarButton>
)
