/**
 * Amounts as people of many countries write them, with the number and the currency that they say. All that reads numbers
 * (charts, sorted columns, workbooks, pastes and imports) has to agree on them.
 */
export const WRITTEN_AMOUNTS: readonly (readonly [text: string, number: number, currency?: string])[] = [
  // Norwegian and Swedish, without cents.
  ['1.250,-', 1250],
  ['1.250:-', 1250],
  // Polish, with a plain blank, one that doesn't break, a narrow and a thin one.
  ['12 345,67', 12_345.67],
  ['12\u00a0345,67 zł', 12_345.67, 'PLN'],
  ['12\u202f345,67\u00a0zł', 12_345.67, 'PLN'],
  ['-1\u2009234,56 PLN', -1234.56, 'PLN'],
  ['99,90', 99.9],
  // Czech and Hungarian.
  ['1 250,50 Kč', 1250.5, 'CZK'],
  ['1 234 567,5 Ft', 1_234_567.5, 'HUF'],
  // French.
  ['− 1 234,56 €', -1234.56, '€'],
  ['1\u202f000,00', 1000],
  // French, of other dollars, with a plain blank and those that don't break.
  ['1 250 $ US', 1250, 'US$'],
  ['1\u202f250,50\u00a0$\u00a0US', 1250.5, 'US$'],
  ['1 250 $US', 1250, 'US$'],
  ['−1\u00a0250\u00a0$\u00a0CA', -1250, 'CA$'],
  ['1 250,00 $ CAN', 1250, 'CA$'],
  // Swiss.
  ["CHF 1'250.50", 1250.5, 'CHF'],
  ['1’250.50 Fr.', 1250.5, 'CHF'],
  // Portuguese and Brazilian.
  ['1.250,50 €', 1250.5, '€'],
  ['R$ 1.250,50', 1250.5, 'R$'],
  // Indian.
  ['₹12,34,567.50', 1_234_567.5, '₹'],
  ['12,34,567.00', 1_234_567],
  ['₹1,12,500/-', 112_500, '₹'],
  // English.
  ['£1,250.50', 1250.5, '£'],
  ['-$1,250.50', -1250.5, '$'],
  ['1,250.50', 1250.5],
  // Japanese, in full width, and Korean.
  ['￥１，２３４，５６７', 1_234_567, 'JPY'],
  ['１，２３４，５６７', 1_234_567],
  ['－１，２３４．５０', -1234.5],
  ['ー１、２３４。５円', -1234.5, 'JPY'],
  ['1,234,567円', 1_234_567, 'JPY'],
  ['1,234,567원', 1_234_567, 'KRW'],
  // Arabic and Persian, with the marks that keep their order, and Hindi.
  ['\u061c-١٬٢٣٤٬٥٦٧٫٥', -1_234_567.5],
  ['\u200e−۱٬۲۳۴٫۵۰', -1234.5],
  ['٨٬٢٠٠٫٧٥ ج.م', 8200.75, 'EGP'],
  ['\u200f١٬٢٣٤٫٥٠ ج.م.\u200f', 1234.5, 'EGP'],
  ['6 750,00 ج.م', 6750, 'EGP'],
  ['ج.م. 980', 980, 'EGP'],
  ['L.E. 12,345.50', 12_345.5, 'EGP'],
  ['٥٠٠ ر.س', 500, 'SAR'],
  ['₹१२,३४,५६७.५०', 1_234_567.5, '₹'],
  // Hebrew.
  ['\u200f-1,250.50 \u200f₪', -1250.5, '₪'],
  ['1,250.50 ש"ח', 1250.5, 'ILS'],
  ['1,250.50 ש״ח', 1250.5, 'ILS'],
  ['1,250.50 שח', 1250.5, 'ILS'],
  ['NIS 1,250.50', 1250.5, 'ILS'],
  // Thai.
  ['1,250.50 บาท', 1250.5, 'THB'],
  ['฿1,250.50', 1250.5, '฿'],
  ['๑,๒๕๐.๕๐ บาท', 1250.5, 'THB'],
  // Iranian.
  ['۱٬۲۵۰٬۰۰۰ ریال', 1_250_000, 'IRR'],
  ['۱۲۵٬۰۰۰ تومان', 125_000, 'IRT'],
  // Vietnamese.
  ['12.500.000 ₫', 12_500_000, '₫'],
  ['12.500.000đ', 12_500_000, 'VND'],
  ['1.250.000 VNĐ', 1_250_000, 'VND'],
  ['1.250.000 đồng', 1_250_000, 'VND'],
  // Indonesian, and Pakistani.
  ['Rp1.250.000', 1_250_000, 'IDR'],
  ['-Rp1.250.000,50', -1_250_000.5, 'IDR'],
  ['Rp 1.250.000,-', 1_250_000, 'IDR'],
  ['Rs1,250.50', 1250.5, 'Rs'],
  // Tanzanian, Bangladeshi, Nepali and Philippine.
  ['Tshs 1,250,000/=', 1_250_000, 'TZS'],
  ['Tk. 1,250.50', 1250.5, 'BDT'],
  ['रू. १,२५०.५०', 1250.5, 'NPR'],
  ['Php 1,250.50', 1250.5, 'PHP'],
  // In brackets, as accountants write losses.
  ['(₹21,23,60,113.62)', -212_360_113.62, '₹'],
  ['(1.250,50 €)', -1250.5, '€'],
  ['(1.250,50) €', -1250.5, '€'],
  ['$ (1,250.50)', -1250.5, '$'],
]

/** Texts with digits that are no amounts. */
export const NO_AMOUNTS = [
  '12 345 osób',
  '22 345 67 89',
  '12 - 15',
  '31.12.2026',
  'FV 12 345',
  '12 34 56',
  'ABC 123',
  '12 LE',
  'DH 1',
  '٥٠٠ جم',
  '12 p.m.',
  '１２月３１日',
] as const
