import { existsSync, mkdirSync, rmdirSync, writeFileSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { findBrowser } from '../find-browser.mjs';

// A slow phone is slow on every thread: what one thread saves by giving work to another still has to
// be done. So the browser as a whole gets a part of one core, by a control group of Linux.

const share = 0.5;
/** Short, or the browser would run at full speed for some frames and then stand still. */
const periodUs = 5000;

const isFirstVersion = existsSync('/sys/fs/cgroup/cpu');
const parent = isFirstVersion ? '/sys/fs/cgroup/cpu' : '/sys/fs/cgroup';
const group = `${parent}/bench-${process.pid}`;

/** A browser that `slowly` can slow down. */
export async function launchBrowser() {
  try {
    mkdirSync(group);
    enter(group);
  } catch (cause) {
    throw new Error('The bench slows its browser by a control group: run it on Linux, as root.', {
      cause,
    });
  }
  // What this process starts belongs to its group, and stays there.
  const browser = await chromium.launch({
    executablePath: findBrowser(),
    // Pages that wait would all clear their memory at once, in the middle of another's measurement.
    args: ['--js-flags=--no-memory-reducer --expose-gc'],
  });
  enter(parent);
  // A group goes only once it is empty.
  process.on('exit', () => rmdirSync(group));
  return browser;
}

/** Runs `work` while the browser is as slow as an old phone's. */
export async function slowly(work) {
  limit(share);
  try {
    return await work();
  } finally {
    limit();
  }
}

function enter(folder) {
  writeFileSync(`${folder}/cgroup.procs`, String(process.pid));
}

function limit(part) {
  const quota = part && part * periodUs;
  if (isFirstVersion) {
    writeFileSync(`${group}/cpu.cfs_period_us`, String(periodUs));
    writeFileSync(`${group}/cpu.cfs_quota_us`, String(quota ?? -1));
  } else {
    writeFileSync(`${group}/cpu.max`, `${quota ?? 'max'} ${periodUs}`);
  }
}
