import { type Component, defineComponent, h, ref, shallowRef } from 'vue'
import * as P from '#protocol'
import { mount } from '#ui/testing.ts'
import { SceneNode } from '../scene/sceneNode.ts'
import { provideSidebarContext } from './sidebar.ts'

/** Mounts a part of the panel for a box. The returned `change` simulates a change from outside of the panel. */
export async function edit(part: Component, display = new P.Look.Display()) {
  const edits = ref(0)
  function change(_: SceneNode, edit: () => void) {
    edit()
    edits.value++
  }
  const node = new SceneNode(null, P.Look.Element.Display(display))
  const selectedNodes = shallowRef([node]) as never
  await mount(
    defineComponent(() => {
      provideSidebarContext({ change, edits, getNode: () => null as never, selectedNodes })
      return () => h(part)
    }),
  )
  return { display, node, change: (edit: () => void) => change(node, edit) }
}
