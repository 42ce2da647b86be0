/*
 * Checks how the permission service turns the plugins' answers into yes or no, and how often it
 * asks the user on the way. Mocks stand in for both plugins when the service imports them. Each
 * row sets the state found first and the answer to a question.
 */
import { VideoCallPermissionService } from './video-call-permission-service';

/**
 * Vitest moves `vi.mock` above the imports and ordinary constants; `vi.hoisted` moves these along,
 * so the factories find them.
 */
const { camera, recorder } = vi.hoisted(() => {
  const plugin = () => ({ checkPermissions: vi.fn(), requestPermissions: vi.fn() });
  return { camera: plugin(), recorder: plugin() };
});
vi.mock('@capacitor/camera', () => ({ Camera: camera }));
vi.mock('@capgo/capacitor-audio-recorder', () => ({ CapacitorAudioRecorder: recorder }));

const service = new VideoCallPermissionService();

// One service and one set of mocks serve all rows. Without this the counted questions would add up
// from row to row.
beforeEach(() => vi.clearAllMocks());

// A camera that was denied before is still asked for once more.
it.each([
  { before: 'granted', answer: 'denied', questions: 0, isAllowed: true },
  { before: 'prompt', answer: 'granted', questions: 1, isAllowed: true },
  { before: 'denied', answer: 'denied', questions: 1, isAllowed: false },
])('camera $before, then $answer: $isAllowed', async ({ before, answer, questions, isAllowed }) => {
  camera.checkPermissions.mockResolvedValue({ camera: before });
  camera.requestPermissions.mockResolvedValue({ camera: answer });

  expect(await service.checkCameraPermission()).toBe(isAllowed);
  expect(camera.requestPermissions).toHaveBeenCalledTimes(questions);
});

// Only "prompt" leads to a question here, so an earlier "denied" passes unasked. After a question,
// anything but "denied" is a yes, even "prompt-with-rationale".
it.each([
  { before: 'denied', answer: 'denied', questions: 0, isAllowed: true },
  { before: 'prompt', answer: 'granted', questions: 1, isAllowed: true },
  { before: 'prompt', answer: 'prompt-with-rationale', questions: 1, isAllowed: true },
  { before: 'prompt', answer: 'denied', questions: 1, isAllowed: false },
])(
  'microphone $before, then $answer: $isAllowed',
  async ({ before, answer, questions, isAllowed }) => {
    recorder.checkPermissions.mockResolvedValue({ recordAudio: before });
    recorder.requestPermissions.mockResolvedValue({ recordAudio: answer });

    expect(await service.checkMicroPhoneAuthorizationStatus()).toBe(isAllowed);
    expect(recorder.requestPermissions).toHaveBeenCalledTimes(questions);
  },
);
