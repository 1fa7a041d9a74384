/*
 * Names a field by trimmed label, then trimmed name, then raw key.
 */
import type { TableField } from '@quendal/data/types'

export const fieldDisplayName = ({ label, name, key }: Pick<TableField, 'label' | 'name' | 'key'>) =>
  label?.trim() || name?.trim() || key
