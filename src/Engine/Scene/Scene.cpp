#include "Engine/Scene/Scene.h"

#include <algorithm>
#include <iterator>
#include <typeinfo>

namespace Ordovan::Engine {

Scene::Scene()
    : lists_{CallList(FrameCall::Start), CallList(FrameCall::Update), CallList(FrameCall::LateUpdate),
             CallList(FrameCall::DrawOverlay)},
      root_(new Node(*this, nullptr, "Scene")) {}

Scene::~Scene() {
    // All handles read as none before the first destructor runs.
    root_->Destroy();
    std::ranges::move(root_->children_, std::back_inserter(deadNodes_));
    root_->children_.clear();
    EndFrame();
}

void Scene::BeginFrame(double seconds) {
    time_.Advance(seconds);
}

void Scene::Update() {
    Run(FrameCall::Update);
}

void Scene::LateUpdate() {
    Run(FrameCall::LateUpdate);
}

void Scene::DrawOverlay() {
    Run(FrameCall::DrawOverlay);
}

void Scene::Run(FrameCall call) {
    CallList& starting = lists_[static_cast<std::size_t>(FrameCall::Start)];
    while (starting.HasNew()) {
        starting.Run(*this);
    }
    lists_[static_cast<std::size_t>(call)].Run(*this);
}

void Scene::EndFrame() {
    // A destructor may destroy more.
    while (!deadNodes_.empty() || !deadComponents_.empty()) {
        for (CallList& list : lists_) {
            list.DropDestroyed();
        }
        const auto components = std::exchange(deadComponents_, {});
        const auto nodes = std::exchange(deadNodes_, {});
    }
}

void Scene::RunFrame(double seconds) {
    BeginFrame(seconds);
    Update();
    LateUpdate();
    DrawOverlay();
    EndFrame();
}

void Scene::AddToLists(Component& component) {
    for (CallList& list : lists_) {
        list.Add(component);
    }
}

void Scene::Call(Component& component, void (Component::*call)()) {
    try {
        (component.*call)();
    } catch (...) {
        faults_.RecordCurrent(typeid(component).name());
    }
}

}  // namespace Ordovan::Engine
