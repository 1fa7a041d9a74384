// What the classes of applets mean beyond the page's own theme. The page's own names win.
const SCALES: Readonly<Record<string, Readonly<Record<string, string | number>>>> = {
  breakpoint: { sm: '40rem', md: '48rem', lg: '64rem', xl: '80rem', '2xl': '96rem' },
  container: {
    ...{ '3xs': '16rem', '2xs': '18rem', xs: '20rem', sm: '24rem', md: '28rem', lg: '32rem', xl: '36rem' },
    ...{ '2xl': '42rem', '3xl': '48rem', '4xl': '56rem', '5xl': '64rem', '6xl': '72rem', '7xl': '80rem' },
  },
  'font-weight': {
    ...{ thin: 100, extralight: 200, light: 300, normal: 400, medium: 500 },
    ...{ semibold: 600, bold: 700, extrabold: 800, black: 900 },
  },
  tracking: {
    ...{ tighter: '-0.05em', tight: '-0.025em', normal: '0em' },
    ...{ wide: '0.025em', wider: '0.05em', widest: '0.1em' },
  },
  leading: { tight: 1.25, snug: 1.375, normal: 1.5, relaxed: 1.625, loose: 2 },
  radius: {
    ...{ xs: '0.125rem', sm: '0.25rem', md: '0.375rem', lg: '0.5rem' },
    ...{ xl: '0.75rem', '2xl': '1rem', '3xl': '1.5rem', '4xl': '2rem' },
  },
  shadow: {
    '2xs': '0 1px rgb(0 0 0 / 0.05)',
    xs: '0 1px 2px 0 rgb(0 0 0 / 0.05)',
    sm: '0 1px 3px 0 rgb(0 0 0 / 0.1), 0 1px 2px -1px rgb(0 0 0 / 0.1)',
    md: '0 4px 6px -1px rgb(0 0 0 / 0.1), 0 2px 4px -2px rgb(0 0 0 / 0.1)',
    lg: '0 10px 15px -3px rgb(0 0 0 / 0.1), 0 4px 6px -4px rgb(0 0 0 / 0.1)',
    xl: '0 20px 25px -5px rgb(0 0 0 / 0.1), 0 8px 10px -6px rgb(0 0 0 / 0.1)',
    '2xl': '0 25px 50px -12px rgb(0 0 0 / 0.25)',
  },
  ease: {
    in: 'cubic-bezier(0.4, 0, 1, 1)',
    out: 'cubic-bezier(0, 0, 0.2, 1)',
    'in-out': 'cubic-bezier(0.4, 0, 0.2, 1)',
  },
  blur: { xs: '4px', sm: '8px', md: '12px', lg: '16px', xl: '24px', '2xl': '40px', '3xl': '64px' },
  aspect: { video: '16 / 9' },
}

export const APPLET_THEME: string = [
  '--spacing: 0.25rem;',
  ...Object.entries(SCALES).flatMap(([scale, sizes]) =>
    Object.entries(sizes).map(([size, value]) => `--${scale}-${size}: ${value};`),
  ),
].join('\n')
