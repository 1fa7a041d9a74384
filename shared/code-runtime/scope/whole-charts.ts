// The lazily loaded chunk of the charts. Were the library itself the target of the dynamic import, the bundler would
// put all of it into the chunks of pages that draw a single chart.
import * as charts from 'recharts'

export default { ...charts }
