import { GraphQLError } from 'graphql';
import { randomUUID } from 'node:crypto';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { MutationSendPexlaTeamChatMessageArgs } from '../../renderer/domain/generated/records';
import type { Cloud, CloudService } from '../cloudService';
import { JUDGES_APP_MODEL, type CloudDevice } from '../devices/cloudDevices';
import { companyOf } from '../accounts/cloudContext';
import { readBody, sendJson, type Exchange, type Route } from '../server/http';
import { MAX_TEXT_LENGTH, readJudgeReport } from './judgeReports';
import { RaceActions, type RaceAction } from './raceActions';

type JudgesApp = CloudDevice & { event_token: string };

const wallClockNow = () => formatWallClock(wallClockMillis(new Date()) ?? 0);

/** Also passes on the chat between the judges' apps and race control. */
export function createJudgesService({
  database,
  devices,
  notifications,
  eventLifecycle,
}: Cloud): CloudService {
  const actions = new RaceActions(database);
  eventLifecycle.on('deleted', (eventToken) => actions.removeOfEvent(eventToken));

  function processAction(company: string, fields: RaceAction): void {
    const action = { ...fields, outcome: 'SUCCESS', processed_at: wallClockNow() };
    if (!actions.add(company, action)) return;
    notifications.send(company, action.event_token, {
      notification: 'cloud_race_action_processed',
      ...action,
    });
  }

  const forJudges =
    (answer: (app: JudgesApp, exchange: Exchange) => Promise<void> | void): Route =>
    (exchange) => {
      const { request, response } = exchange;
      const app = devices.ofRequest(request);
      if (app?.device_model !== JUDGES_APP_MODEL)
        return sendJson(response, 401, { message: 'This is not the key of a judge’s app.' });
      if (!app.event_token) return sendJson(response, 409, { message: 'This app belongs to no event.' });
      return answer({ ...app, event_token: app.event_token }, exchange);
    };

  return {
    routes: {
      'POST /judges/actions': forJudges(
        async ({ company, event_token, device_token }, { request, response }) => {
          const report = readJudgeReport(await readBody(request));
          if (typeof report === 'string') return sendJson(response, 400, { message: report });
          const { action_id, ...fields } = report;
          const chat = report.action_type === 'TEAM_CHAT' && {
            chat_direction: 'APP_TO_CONTROL',
            chat_sender_role: 'JUDGE',
            chat_sender_name: report.judge_name,
            chat_client_message_id: action_id,
          };
          const source_action_id = `${event_token}/${device_token}/${action_id}`;
          processAction(company, { ...fields, ...chat, event_token, device_token, source_action_id });
          sendJson(response, 200, { source_action_id });
        },
      ),

      'GET /judges/chat': forJudges(({ company, event_token }, { response, url }) => {
        const after = Number(url.searchParams.get('after')) || 0;
        const messages = actions.chatOf(company, event_token, after).map(({ number, action }) => {
          const { timestamp, chat_sender_role, chat_sender_name, chat_message } = JSON.parse(
            action,
          ) as RaceAction;
          return { number, timestamp, chat_sender_role, chat_sender_name, chat_message };
        });
        sendJson(response, 200, { messages });
      }),
    },
    resolvers: {
      Query: {
        getRaceActions: (_root, { after }: { after: number }, context) =>
          actions.ofCompany(companyOf(context), after),
      },
      Mutation: {
        sendPexlaTeamChatMessage(_root, args: MutationSendPexlaTeamChatMessageArgs, context) {
          const company = companyOf(context);
          const { event_token, message, sender_name, checkpoint_token } = args;
          if (!message.trim()) throw new GraphQLError('The message is empty.');
          if (Object.values(args).some((text) => (text?.length ?? 0) > MAX_TEXT_LENGTH)) {
            throw new GraphQLError('Team chat message cannot exceed 500 characters');
          }
          processAction(company, {
            source_action_id: randomUUID(),
            event_token,
            checkpoint_token,
            action_type: 'TEAM_CHAT',
            chat_direction: 'CONTROL_TO_APP',
            chat_sender_role: 'RACE_CONTROL',
            chat_sender_name: sender_name,
            chat_message: message.trim(),
            timestamp: wallClockNow(),
          });
          return 'SUCCESS';
        },
      },
    },
  };
}
