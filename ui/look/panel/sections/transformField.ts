import * as P from '#protocol'
import { injectSidebarContext } from '../sidebar.ts'

/** One member of the selected box's transform. The others stay. */
export const useTransformField = <Name extends 'opacity' | 'rotation' | 'translateX' | 'translateY'>(name: Name) =>
  injectSidebarContext().field<P.Look.Transform[Name]>(
    display => display.transform?.[name],
    (display, value) => {
      display.transform = new P.Look.Transform({ ...display.transform, [name]: value })
    },
  )
