import { type ReportGraffitiEnv, reportGraffiti } from './reportGraffiti';
import { createReportWindow, type ReportWindow, type ReportWindowEnv } from './reportWindow';

export type ReportsEnv = ReportWindowEnv & ReportGraffitiEnv;

/** What every player can do for a decent city: report other players, and what they paint. */
export interface Reports extends ReportWindow {
  reportGraffiti(): void;
}

export function createReports(env: ReportsEnv): Reports {
  return { ...createReportWindow(env), reportGraffiti: () => reportGraffiti(env) };
}
