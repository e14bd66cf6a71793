/*
 * Draws one species in each pair of coat and pose and lays the pictures out on the page in a
 * captioned grid. One renderer, scene and camera serve them all: a rig is built, animated for the
 * pose's time, drawn and copied to a canvas of its own. Then it is hidden, so that the next
 * picture shows one creature.
 */
import {
  AmbientLight,
  Color,
  DirectionalLight,
  GridHelper,
  PerspectiveCamera,
  Scene,
  WebGLRenderer,
} from 'three';
import { createCrowd } from '../actors/crowd';
import { buildRig } from './bodies';
import { animate, newMotion } from './poses';
import { RIGS } from './rigs';
import { ANIM } from './rows';

/** Size of one picture on the sheet in pixels. */
const WIDTH = 230;
const HEIGHT = 190;

/** Each pose, for how long it has been held (s), and the speed (m/s). */
const POSES: readonly [caption: string, anim: number, seconds: number, speed?: number][] = [
  ['idle', ANIM.IDLE, 2],
  ['walk', ANIM.WALK, 2, 1.4],
  ['trot', ANIM.TROT, 2, 3],
  ['run', ANIM.RUN, 2.1, 7],
  ['sniff', ANIM.SNIFF, 2],
  ['sit', ANIM.SIT, 2],
  ['howl', ANIM.HOWL, 2],
  ['attack: gathers', ANIM.ATTACK, 0.29],
  ['attack: strikes', ANIM.ATTACK, 0.7],
  ['dead', ANIM.DEAD, 2],
];

/**
 * Every coat of a species in every pose, for
 * `npx tsx tools/sheet.ts app/game/npc/contactSheet.ts out.png 1180 1000 "wolf [front|side|back]"`.
 */
export default function sheet(argument: string): void {
  // Blanks are dropped, so an empty argument gives the wolf from the side.
  const [key = 'wolf', side = 'side'] = argument.split(' ').filter(Boolean);
  const species = RIGS.get(key);
  if (!species) throw new Error(`No species is called ${key}`);
  document.body.style.cssText = 'margin:0;background:#20242c;color:#e8eaee;font:12px sans-serif';
  const page = document.createElement('div');
  page.style.cssText = `display:grid;grid-template-columns:repeat(5,${WIDTH}px);gap:4px;padding:4px`;
  document.body.append(page);

  const scene = new Scene();
  scene.background = new Color(0x8fa3b8);
  const sun = new DirectionalLight(0xffffff, 2.4);
  sun.position.set(5, 9, 6);
  scene.add(sun, new AmbientLight(0xffffff, 1.1), new GridHelper(6, 6, 0x5b6b7c, 0x76889b));
  const crowd = createCrowd();
  scene.add(crowd.mesh);
  const camera = new PerspectiveCamera(30, WIDTH / HEIGHT, 0.1, 50);
  // The camera backs off with the species' height: 4 m for the wolf, 6.24 m for the bear.
  const far = species.barY * 3.2;
  // Angles from straight ahead, as creatures face +Z; an unknown side gets 1.2.
  const yaw = { front: 0.5, side: 1.2, back: 2.6 }[side] ?? 1.2;
  camera.position.set(Math.sin(yaw) * far, species.barY * 1.1, Math.cos(yaw) * far);
  camera.lookAt(0, species.barY * 0.42, 0);
  const renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true });
  renderer.setSize(WIDTH, HEIGHT);

  for (const [id, coat] of species.coats.entries()) {
    for (const [caption, anim, seconds, spd = 0] of POSES) {
      const rig = buildRig(crowd, species, coat);
      scene.add(rig.root);
      // Fixed values replace the random phase and clock, so that each run poses them alike.
      const motion = { ...newMotion(id), phase: id, t: 3, anim, spd };
      // `animate` leaves `animT` alone, so the loop counts it on. A hold of 0.29 s is 15 steps,
      // the last at 0.28 s, just before the wolf leaps at 0.3 s.
      for (; motion.animT < seconds; motion.animT += 0.02) animate(motion, rig, 0, 0.02);
      renderer.render(scene, camera);
      rig.root.visible = false;

      const canvas = document.createElement('canvas');
      canvas.width = WIDTH;
      canvas.height = HEIGHT;
      canvas.getContext('2d')!.drawImage(renderer.domElement, 0, 0);
      const cell = document.createElement('figure');
      cell.style.margin = '0';
      cell.append(canvas, `${caption} · coat ${id}`);
      page.append(cell);
    }
  }
  renderer.dispose();
}
