import { afterEach, expect, test, vi } from 'vitest'
import { redirect, usePathname, useRouter } from './navigation'
import { variantClasses } from './variants'

afterEach(() => vi.unstubAllGlobals())

test('navigation follows only safe addresses', () => {
  const location = { assign: vi.fn(), replace: vi.fn(), pathname: '/team' }
  vi.stubGlobal('window', { location })
  const { push, replace } = useRouter()
  for (const address of ['/orders', 'javascript:alert(1)', '//evil.example', '/\\evil.example', null, '#top']) {
    push(address)
    replace(address)
  }
  redirect('https://northwind.example')
  expect(location.assign.mock.calls.flat()).toEqual(['/orders', '#top'])
  expect(location.replace.mock.calls.flat()).toEqual(['/orders', '#top', 'https://northwind.example'])
  expect(usePathname()).toBe('/team')
})

test('without a window navigation goes nowhere', () => {
  useRouter().push('/orders')
  useRouter().refresh()
  expect(usePathname()).toBe('/')
})

const button = variantClasses('base', {
  variants: { size: { sm: 's', lg: 'l' }, wide: { true: 'w', false: 'n' } },
  defaultVariants: { size: 'sm' },
  compoundVariants: [
    { size: ['lg', 'xl'], wide: true, class: 'big' },
    { size: 'sm', className: 'small' },
  ],
})

test.for<[props: Readonly<Record<string, unknown>> | null | undefined, classes: string]>([
  [undefined, 'base s small'],
  [null, 'base s small'],
  [{ size: undefined, wide: false }, 'base s n small'],
  [{ size: 'lg', wide: true, className: 'own' }, 'base l w big own'],
  [{ size: 'toString', class: 'own' }, 'base own'],
])('the classes for %j', ([props, classes]) => {
  expect(button(props)).toBe(classes)
})
