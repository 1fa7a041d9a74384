import type { Word } from '@quendal/design-system/attributes'
import type { ChangeEvent, ComponentProps, CSSProperties, KeyboardEvent, ReactNode, RefObject } from 'react'
import type { SendProps } from './sending/use-sending'
import type { TextHandle } from './text/use-field-text'
import type { DictationProps, DictationStart } from './voice/use-dictation'

/** What a field's element can be asked from outside. */
export interface WritingOperations {
  requestClose(): void
  isTranscribing(): boolean
}

export interface WritingTextarea extends HTMLTextAreaElement, WritingOperations {
  startDictation(): Promise<DictationStart>
  stopDictation(): void
  isDictating(): boolean
}

/** An editor of the host in the place of the textarea. It handles its own keys. */
export interface FieldEditor {
  readonly handle: RefObject<TextHandle | null>
  readonly singleLine?: boolean
  render(props: {
    id?: string
    className: string
    style: CSSProperties
    placeholder?: string
    disabled?: boolean
    onFocus(): void
    onBlur(): void
    onKeyDown(): void
  }): ReactNode
}

/** Properties of the host's add-ons pass through the field to them. */
interface AddOnProps {
  [name: `data-${string}`]: unknown
  surfaceName?: string
  getApplicationScope?: unknown
  sourceFeature?: string
  surfaceContextItems?: unknown
  enableBoundAgents?: boolean
  enableContextMenu?: boolean
  enableCleanup?: boolean
  cleanupAgentId?: string
  cleanupContextItems?: unknown
  enableHelpWithThis?: boolean
  helpMandateKey?: string
  helpContextItems?: unknown
  enableCustomAgent?: boolean
  customAgentMandateKey?: string
  customAgentContextItems?: unknown
  uploadImage?: unknown
  writeTarget?: unknown
}

/** All that is neither an attribute of the textarea nor a property of the add-ons. */
export interface OwnTextareaProps extends SendProps, DictationProps {
  /** Anything; an object shows as JSON. */
  value?: unknown
  defaultValue?: unknown
  onChange?(event: ChangeEvent<HTMLTextAreaElement>): void
  onKeyDown?(event: KeyboardEvent<HTMLTextAreaElement>): void
  /** Takes over Enter; ⌘ or Ctrl with it then makes a new line. */
  onEnterKey?(event: KeyboardEvent<HTMLTextAreaElement>): void
  autoGrow?: boolean
  /** In pixels. */
  minHeight?: number
  maxHeight?: number
  editor?: FieldEditor
  markdownFormatting?: boolean

  /** "chat" is the card in which messages are written. */
  appearance?: Word<'field' | 'hero' | 'chat'>
  /** Without a frame. */
  bare?: boolean
  wrapperClassName?: string
  /** Buttons over the end of one line, or below the text. */
  controls?: 'inline' | 'row'
  controlsHost?: Element | 'none' | null
  controlDensity?: 'auto' | 'dense'
  /** Larger buttons for fingers. */
  touchGrow?: boolean
  /** Offers a large dialog for a text that doesn't fit. */
  expandable?: boolean
  floatingLabel?: ReactNode
  /** Names the field in the names of its buttons. */
  auxiliaryControlsLabel?: string
  auxiliaryControlsTabIndex?: number
  header?: ReactNode
  belowText?: ReactNode
  leading?: ReactNode
  beforeMic?: ReactNode
  beforeSubmit?: ReactNode
  cardOverlay?: ReactNode

  /** The look of the card. */
  composerCard?: Word<'full' | 'compact' | 'glass'>
  composerOneRow?: boolean
  composerUnderRow?: boolean
  sendButton?: boolean

  audioSettings?: Word<'menu'>
  menuActions?: 'all' | 'none'
  showCopyButton?: boolean
  enableTextStats?: boolean
  defaultShowTextStatsBar?: boolean
}

export interface ProTextareaProps
  extends Omit<ComponentProps<'textarea'>, keyof OwnTextareaProps | 'children'>,
    OwnTextareaProps,
    AddOnProps {}

export type WritingInput = HTMLInputElement & WritingOperations

type InputSendProps = Pick<
  SendProps,
  'onSubmit' | 'submitDisabled' | 'isSubmitting' | 'submitLabel' | 'submitOnCmdEnter' | 'submitOnEnter'
>

type InputVoiceProps = Pick<
  DictationProps,
  | 'enableVoice'
  | 'appendTranscript'
  | 'protectTranscription'
  | 'onRequestClose'
  | 'onTranscriptionComplete'
  | 'onTranscriptionError'
>

/** All that is neither an attribute of the input nor a property of the add-ons. */
export interface OwnInputProps extends InputSendProps, InputVoiceProps {
  value?: unknown
  defaultValue?: unknown
  onChange?(event: ChangeEvent<HTMLInputElement>): void
  onKeyDown?(event: KeyboardEvent<HTMLInputElement>): void
  onEnterKey?(event: KeyboardEvent<HTMLInputElement>): void
  startIcon?: ReactNode
  /** Keeps the room of a start glyph, so that fields under each other line up. */
  adornment?: Word<'start'>
  numeric?: boolean
  clearable?: boolean
  /** In place of emptying the field. */
  onClear?(): void
  bare?: boolean
  hero?: boolean
  /** A size word, or any width. */
  width?: Word<'xs' | 'sm' | 'md' | 'lg' | 'xl'> | number
  wrapperClassName?: string
  floatingLabel?: ReactNode
  auxiliaryControlsLabel?: string
  auxiliaryControlsTabIndex?: number
  showCopyButton?: boolean
}

export interface ProInputProps
  extends Omit<ComponentProps<'input'>, keyof OwnInputProps | 'children'>,
    OwnInputProps,
    AddOnProps {}
