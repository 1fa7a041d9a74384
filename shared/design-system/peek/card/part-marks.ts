// The card must find its body and footer, and the footer reads the card; a mark spares them importing each other.
import { isValidElement, type ReactNode } from 'react'

type PartName = 'body' | 'footer'

const MARK = Symbol.for('quendal.design-system.peek-part')

export const markAsPart = <Component extends object>(name: PartName, component: Component): Component =>
  Object.assign(component, { [MARK]: name })

export const isPart = (name: PartName, child: ReactNode): boolean =>
  isValidElement(child) && typeof child.type === 'function' && Reflect.get(child.type, MARK) === name
