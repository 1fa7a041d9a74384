import type { ComponentType, ReactNode } from 'react'

/** A choice in the menu that the host draws for a kind in chat. */
export interface KindChatOption {
  readonly key: string
  readonly label: string
  readonly icon?: ComponentType<{ className?: string }>
  readonly disabled?: boolean
  /** Why it is disabled. */
  readonly reason?: string
  run(): void
}

export interface KindChatFullScreen {
  readonly active: boolean
  run(): void
}

export interface KindChatControlsProps {
  kind: string
  /** The text itself when it is no JSON. */
  value?: unknown
  form: 'floating' | 'row'
  label?: string
  fullScreen?: KindChatFullScreen
  extraOptions: readonly KindChatOption[]
  /** Says that the host shows the options of the record around; answers the release. */
  claimExtraOptions?(): () => void
  onRawData(): void
  /** What stands in the header row. */
  children?: ReactNode
}
