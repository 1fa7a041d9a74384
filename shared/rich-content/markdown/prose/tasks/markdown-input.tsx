/*
 * Turns the `input` elements of rendered markdown into controls: a checkbox becomes a
 * `TaskCheckbox` that gets the task's data attributes, and other types go to `Input`.
 */
import { Input } from '@quendal/design-system/control-input'
import type { ComponentProps } from 'react'
import type { ElementNodeProps } from '../../element-components'
import { TaskCheckbox, type TaskCheckboxProps } from './task-checkbox'

type MarkdownInputProps = ComponentProps<'input'> & ElementNodeProps & Omit<TaskCheckboxProps, 'checked'>

export function MarkdownInput({ node: _, size: _size, width: _width, ...props }: MarkdownInputProps) {
  if (props.type !== 'checkbox') return <Input {...props} />
  // A `checked` that is missing counts as not done, and props that aren't named here, such as
  // `disabled`, are dropped.
  return (
    <TaskCheckbox
      checked={props.checked === true}
      data-task-text={props['data-task-text']}
      data-task-index={props['data-task-index']}
      data-task-alike-place={props['data-task-alike-place']}
      data-task-alike-count={props['data-task-alike-count']}
    />
  )
}
