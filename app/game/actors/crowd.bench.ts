/*
 * Times a crowd of dressed, walking figures on the bench stage, with posing and the render call
 * measured apart. Each frame moves every figure, dresses it from its unchanged row, animates the
 * whole crowd and then renders. The medians and the quietest frame come from the 120 frames left
 * after the first 80.
 */
import type { PlayerSnap } from '../core/snapshots';
import { median, openBenchStage } from '../world/benchStage';
import { createFigures } from './figures';
import { createModelRegistry } from './modelRegistry';

export const page = true;

type Report = (name: string, value: number, unit: string) => void;

const PEOPLE = 60;
const DT = 1 / 60;
const COLORS = ['#c03030', '#3060c0', '#30a050', '#c0a030'];
const TOOLS = ['can', 'marker', 'roller'];

/** Sixty people in full gear walk through the view: the main thread's work, without the drawing. */
export default async function (report: Report): Promise<void> {
  const { scene, camera, renderer } = openBenchStage();

  const figures = createFigures({
    scene,
    ground: (x, z) => Math.sin(x / 9) * Math.cos(z / 7) * 0.2,
    registry: createModelRegistry(),
    // The colour follows from the length of the code: `helmet_` has 7 letters and takes colour 3,
    // `helmet_x` has 8 and takes colour 0. The repeated x's below thus vary the colours too.
    itemType: (code) => ({ code, color: COLORS[code.length % COLORS.length] }),
    ownDevice: () => ({ nvgCode: '', nvgOn: false }),
    clock: () => performance.now(),
  });
  const rows = Array.from({ length: PEOPLE }, (_, id): PlayerSnap => {
    const worn = { he: `helmet_${'x'.repeat(id % 4)}`, bp: `pack_${'x'.repeat(id % 3)}`, hn: 'harness' };
    const tool = { tl: TOOLS[id % TOOLS.length], tc: COLORS[id % COLORS.length] };
    // Ten to a row, 1.6 apart: id 23 stands at x = (3 − 5) · 1.6 = −3.2 and z = (2 − 3) · 1.6 =
    // −1.6.
    const spot = { x: ((id % 10) - 5) * 1.6, z: (Math.floor(id / 10) - 3) * 1.6 };
    return { id, ...spot, aim: id, ...worn, nd: id % 2 ? 'nvg' : '', ...tool, sp: id % 5 === 0 };
  });
  for (const { id } of rows) figures.makePlayerMesh(id, false);

  const poses: number[] = [];
  const renders: number[] = [];
  for (let frame = 0; frame < 200; frame++) {
    const start = performance.now();
    for (const row of rows) {
      const figure = figures.meshes.get(row.id)!;
      // Everybody paces up to 3 m either way along their own `aim`, shifted by id so that they are
      // out of step.
      const walked = Math.sin(frame * DT + row.id) * 3;
      figure.group.position.x = row.x + Math.sin(row.aim) * walked;
      figure.group.position.z = row.z + Math.cos(row.aim) * walked;
      figure.group.rotation.y = row.aim;
      figures.setHeight(figure, 0);
      figures.wear(figure, row, 0.2);
      figures.setPlayerTool(figure, row.tl ?? '', row.tc ?? '');
      figure.sh = row.sp === true;
    }
    figures.animateHolds(DT);
    figures.animateWalk(DT);
    const posed = performance.now();
    renderer.render(scene, camera);
    const drawn = performance.now();
    // Waiting for the next frame lies outside both measured spans.
    await new Promise(requestAnimationFrame);
    // The first frames compile shaders and dress everybody.
    if (frame < 80) continue;
    poses.push(posed - start);
    renders.push(drawn - posed);
  }
  report('crowd of 60: dressing and poses', median(poses), 'ms');
  report('crowd of 60: render call', median(renders), 'ms');
  // Adds the two times of the same frame before taking the least; the two minima alone could come
  // from different frames.
  report('crowd of 60: together, quietest', Math.min(...poses.map((ms, i) => ms + renders[i])), 'ms');
  report('crowd of 60: draw calls a figure', renderer.info.render.calls / PEOPLE, '');
  report('crowd of 60: triangles', renderer.info.render.triangles, '');
}
