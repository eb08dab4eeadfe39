import * as P from '#protocol'
import { injectSidebarContext } from '../sidebar.ts'

/** Creates a field for one value of the selected box's transform. All other values stay unchanged. */
export const useTransformField = <Name extends 'opacity' | 'rotation' | 'translateX' | 'translateY'>(name: Name) =>
  injectSidebarContext().field<P.Look.Transform[Name]>(
    display => display.transform?.[name],
    (display, value) => {
      display.transform = new P.Look.Transform({ ...display.transform, [name]: value })
    },
  )
