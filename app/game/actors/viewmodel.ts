import {
  Box3,
  CylinderGeometry,
  DirectionalLight,
  Euler,
  Group,
  HemisphereLight,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  PerspectiveCamera,
  Quaternion,
  Scene,
  Vector3,
  type WebGLRenderer,
} from 'three';
import type { HeldTool } from '../graffiti/gear';
import type { AimHit } from '../paint/hand/sprayAim';
import { clamp } from '../sim/math';
import { easeShare } from './motion';
import {
  aimCan,
  aimMarker,
  aimRoller,
  followAim,
  type ToolAim,
  VMT_DIR_CAN,
  VMT_DIR_MARKER,
  VMT_DIR_ROLLER,
} from './viewmodelAim';
import type { HeldSpec } from './viewmodelModels';

export interface ViewmodelEnv {
  camera: PerspectiveCamera;
  renderer: WebGLRenderer;
  /** First person, on foot, and no window takes the mouse. */
  isActive(): boolean;
  held(): HeldTool;
  aimHit(): AimHit | null;
  /** A roller held upright, and how far its telescope bar is out, m. */
  toolInfo(): { vertical: boolean; barExt: number };
  heldSpec(held: HeldTool): HeldSpec;
  /** Rises when item models have changed. */
  iconRev(): number;
  /** Elevation of the sun, −1 to 1. */
  dayElev(): number;
}

/** The own tool in first person: at the wall it paints, or at the lower right of the view. */
export interface Viewmodel {
  /** Before the frame is drawn; dt in s, now in ms. */
  updateViewmodel(dt: number, now: number): void;
  /** Over the finished frame, after the phone has taken its picture of it. */
  renderViewmodel(): void;
}

const SWITCH = 'muralyx_tooltip';
/** Older than this an aim point means nothing, ms. */
const AIM_FRESH = 150;
const LIGHT = 1.6;

/** Rest places of the tip, m from the eye. */
const VMT_REST_PEN = new Vector3(0.15, -0.07, -0.55);
const VMT_REST_CAN = new Vector3(0.21, -0.11, -0.46);
const VMT_REST_MARKER = new Vector3(0.19, -0.1, -0.4);
const FOLLOW = 22;
const TWIST = 14;

/** The tool lags behind the turning camera: by speed × time, on a damped spring. */
const VMT_SWAY_T = 0.03;
const VMT_SWAY_MAX = 0.14;
const VMT_SWAY_K = 200;
const VMT_SWAY_C = 17;
/** In longer steps the spring would swing itself up, s. */
const SPRING_STEP = 1 / 30;

/** Where a can's spray hole faces. */
const VMT_CAN_HOLE = new Vector3(0, 0, 1);
/** A farther jump of the aim point is another place on the wall, not a roll, m. */
const ROLL_MAX = 0.6;

const X = new Vector3(1, 0, 0);
const Y = new Vector3(0, 1, 0);

export function createViewmodel(env: ViewmodelEnv): Viewmodel {
  const { camera, renderer } = env;
  const on = isSwitchedOn();
  const vmScene = new Scene();
  const vmCam = new PerspectiveCamera(50, 1, 0.02, 10);
  const vmAmb = new HemisphereLight(0xffffff, 0x6a7482, LIGHT);
  const vmSun = new DirectionalLight(0xffffff, LIGHT);
  vmSun.position.set(-0.4, 0.8, 0.6);
  const root = new Group();
  root.visible = false;
  vmScene.add(vmAmb, vmSun, root);

  const pole = new Mesh(
    new CylinderGeometry(0.009, 0.009, 1, 10),
    new MeshStandardMaterial({ color: 0x9aa3ad, flatShading: true, metalness: 0.4, roughness: 0.5 }),
  );
  pole.frustumCulled = false;

  /** What the installed model was built from; none while the tool is hidden. */
  let built: HeldTool | null = null;
  let builtRev = -1;
  let spec: HeldSpec | null = null;
  /** The model's own axis from grip to tip, and where it points now. */
  const dir = new Vector3(0, 1, 0);
  const desired = new Vector3(0, 1, 0);
  /** A roller's drum lies along this axis of the model. */
  const drumAxis = new Vector3();
  const handleEnd = new Vector3();
  let twist = 0;
  let have = false;

  const toWorld = new Quaternion();
  const aim: ToolAim = {
    ...{ hit: null, toView: new Quaternion(), dt: 0, wasOn: false, on: false },
    ...{ target: new Vector3(), wanted: new Vector3(), into: new Vector3(), drum: new Vector3() },
    spray: new Vector3(0, 0, -1),
  };
  const sway = { x: 0, y: 0, vx: 0, vy: 0, previous: new Quaternion(), known: false };
  const lastPoint = new Vector3();
  let rolling = false;

  const turned = new Quaternion();
  const turn = new Quaternion();
  const euler = new Euler();
  const a = new Vector3();
  const b = new Vector3();
  const c = new Vector3();

  function isCurrent({ kind, code, color, empty, item }: HeldTool): boolean {
    return (
      built !== null &&
      builtRev === env.iconRev() &&
      built.kind === kind &&
      built.code === code &&
      built.color === color &&
      built.item === item &&
      (kind !== 'marker' || built.empty === empty)
    );
  }

  function setVmTool(next: HeldSpec, kind: HeldTool['kind']) {
    root.clear();
    spec?.dispose();
    spec = next;
    const { model, mode, gripZ } = next;
    const box = new Box3().setFromObject(model, true);
    const tip = box.getCenter(new Vector3());
    if (mode === 'upright') {
      tip.y = box.max.y;
      dir.set(0, 1, 0);
      desired.copy(VMT_DIR_CAN);
    } else {
      const grip = Number.isFinite(gripZ) ? gripZ : 0;
      const front = box.max.z - grip >= grip - box.min.z;
      tip.z = front ? box.max.z : box.min.z;
      dir.set(0, 0, front ? 1 : -1);
      desired.copy(kind === 'roller' ? VMT_DIR_ROLLER : VMT_DIR_MARKER);
    }
    if (kind === 'roller') {
      const size = box.getSize(a);
      drumAxis.copy(size.x >= size.y ? X : Y);
      endOfHandle(model, box, dir.z, handleEnd).sub(tip);
      pole.quaternion.setFromUnitVectors(Y, dir);
      pole.visible = false;
      root.add(pole);
    }
    model.position.sub(tip);
    root.add(model);
    model.traverse((part) => {
      part.frustumCulled = false;
    });
    have = false;
    twist = 0;
    rolling = false;
  }

  function hide() {
    built = null;
    have = false;
    sway.known = false;
  }

  function updateViewmodel(dt: number, now: number) {
    root.visible = false;
    if (!on || !env.isActive()) return hide();
    const held = env.held();
    const { kind } = held;
    if (!held.code || (kind !== 'can' && kind !== 'marker' && kind !== 'roller')) return hide();
    if (!isCurrent(held)) {
      built = held;
      builtRev = env.iconRev();
      setVmTool(env.heldSpec(held), kind);
    }
    if (!spec) return;

    aim.dt = clamp(dt, 0.001, 0.1);
    camera.updateWorldMatrix(true, false);
    camera.matrixWorldInverse.copy(camera.matrixWorld).invert();
    camera.getWorldQuaternion(toWorld);
    aim.toView.copy(toWorld).invert();
    const hit = env.aimHit();
    aim.hit = hit && now - hit.t < AIM_FRESH ? hit : null;
    const isCan = spec.mode === 'upright';
    if (aim.hit) aim.target.copy(aim.hit.point).applyMatrix4(camera.matrixWorldInverse);
    else aim.target.copy(isCan ? VMT_REST_CAN : kind === 'marker' ? VMT_REST_MARKER : VMT_REST_PEN);

    const info = kind === 'roller' ? env.toolInfo() : null;
    if (info) aimRoller(aim, info.vertical);
    else if (kind === 'marker') aimMarker(aim);
    else if (isCan) aimCan(aim);
    if (info || kind === 'marker' || isCan) followAim(aim, desired);

    root.position.lerp(aim.target, have ? easeShare(FOLLOW, aim.dt) : 1);
    have = true;

    turned.setFromUnitVectors(dir, desired);
    if (isCan) faceWall();
    if (info) {
      layDrum(info.vertical);
      extendPole(info.barExt);
    }
    swing(kind === 'marker' && aim.on ? 0.15 : 1);
    rollDrum(held.spraying);
    light();
    root.visible = true;
  }

  /** Turns the can about its axis until its hole faces where it sprays. */
  function faceWall() {
    a.copy(VMT_CAN_HOLE).applyQuaternion(turned).projectOnPlane(desired);
    b.copy(aim.spray).projectOnPlane(desired);
    if (a.lengthSq() <= 1e-6 || b.lengthSq() <= 1e-6) return;
    a.normalize();
    b.normalize();
    turned.premultiply(turn.setFromAxisAngle(desired, angleAbout(desired, a, b)));
  }

  /** Turns the roller about its handle until the drum lies along the wall; either end may be first. */
  function layDrum(vertical: boolean) {
    a.copy(drumAxis).applyQuaternion(turned);
    b.copy(aim.on ? aim.drum : vertical ? Y : X)
      .projectOnPlane(desired)
      .normalize();
    let angle = angleAbout(desired, a, b);
    if (angle > Math.PI / 2) angle -= Math.PI;
    else if (angle < -Math.PI / 2) angle += Math.PI;
    twist += (angle - twist) * (aim.on ? 1 : easeShare(TWIST, aim.dt));
    turned.premultiply(turn.setFromAxisAngle(desired, twist));
  }

  function angleAbout(axis: Vector3, from: Vector3, to: Vector3): number {
    return Math.atan2(axis.dot(c.crossVectors(from, to)), from.dot(to));
  }

  function extendPole(length: number) {
    pole.visible = length > 0.02;
    if (!pole.visible) return;
    pole.scale.y = length;
    pole.position.copy(handleEnd).addScaledVector(dir, -length / 2);
  }

  function swing(share: number) {
    const { dt } = aim;
    if (sway.known) {
      euler.setFromQuaternion(turn.copy(sway.previous).invert().multiply(toWorld), 'XYZ');
      const targetX = clamp((-euler.x / dt) * VMT_SWAY_T, -VMT_SWAY_MAX, VMT_SWAY_MAX);
      const targetY = clamp((-euler.y / dt) * VMT_SWAY_T, -VMT_SWAY_MAX, VMT_SWAY_MAX);
      const steps = Math.ceil(dt / SPRING_STEP);
      const step = dt / steps;
      for (let i = 0; i < steps; i++) {
        sway.vx += ((targetX - sway.x) * VMT_SWAY_K - sway.vx * VMT_SWAY_C) * step;
        sway.vy += ((targetY - sway.y) * VMT_SWAY_K - sway.vy * VMT_SWAY_C) * step;
        sway.x += sway.vx * step;
        sway.y += sway.vy * step;
      }
    }
    sway.previous.copy(toWorld);
    sway.known = true;
    turn.setFromEuler(euler.set(sway.x * share, sway.y * share, 0, 'XYZ'));
    root.quaternion.copy(turn).multiply(turned);
  }

  function rollDrum(spraying: boolean) {
    const drum = spec?.spin;
    if (!drum || !aim.hit || !aim.on) {
      rolling = false;
      return;
    }
    const { point } = aim.hit;
    a.subVectors(point, lastPoint);
    if (rolling && spraying && a.length() < ROLL_MAX) {
      a.applyQuaternion(aim.toView).cross(aim.into);
      drum.pivot.updateWorldMatrix(true, false);
      b.setFromMatrixColumn(drum.pivot.matrixWorld, 2).normalize();
      drum.spin.rotation.z += a.dot(b) / drum.r;
    }
    lastPoint.copy(point);
    rolling = true;
  }

  function light() {
    const night = clamp((0.3 - env.dayElev()) / 0.6, 0, 1);
    vmAmb.intensity = LIGHT * (1 - 0.75 * night);
    vmSun.intensity = vmAmb.intensity;
  }

  return {
    updateViewmodel,
    renderViewmodel() {
      if (!root.visible) return;
      if (vmCam.fov !== camera.fov || vmCam.aspect !== camera.aspect) {
        vmCam.fov = camera.fov;
        vmCam.aspect = camera.aspect;
        vmCam.updateProjectionMatrix();
      }
      const { autoClear, info } = renderer;
      renderer.autoClear = false;
      // The frame's figures are those of both pictures together.
      info.autoReset = false;
      renderer.clearDepth();
      renderer.render(vmScene, vmCam);
      info.autoReset = true;
      renderer.autoClear = autoClear;
    },
  };
}

/** Players may keep their view free of it. */
function isSwitchedOn(): boolean {
  try {
    return localStorage.getItem(SWITCH) !== '0';
  } catch {
    return true;
  }
}

/** The middle of the handle's far end, in the model's axes. */
function endOfHandle(model: Object3D, box: Box3, tipSide: number, target: Vector3): Vector3 {
  const { min, max } = box;
  const end = tipSide > 0 ? min.z : max.z;
  const near = Math.max(0.0001, 0.06 * (max.z - min.z));
  const corner = new Vector3();
  let count = 0;
  target.set(0, 0, 0);
  model.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    const { position } = part.geometry.attributes;
    for (let i = 0; i < position.count; i++) {
      corner.fromBufferAttribute(position, i).applyMatrix4(part.matrixWorld);
      if (Math.abs(corner.z - end) > near) continue;
      target.add(corner);
      count++;
    }
  });
  return count ? target.divideScalar(count) : box.getCenter(target).setZ(end);
}
