/*
 * Hands out memory for values from 32 KB blocks by advancing an offset, and reuses a block once
 * its last piece is returned. The blocks are shared without a lock, so calls from several threads
 * must not overlap.
 */
#include "engine/values/ValueMemory.h"

#include <cstdint>
#include <new>
#include <utility>

namespace Engine {

#ifdef TOWN_SANITIZED

void* ValueMemory::Take(size_t size) { return ::operator new(size); }
void ValueMemory::GiveBack(void* memory, size_t) { ::operator delete(memory); }

#else

namespace {

// The header of a block. Blocks are aligned to their size, so an allocation finds its block from its address.
struct Block {
    static constexpr size_t Size = 32 * 1024, LargestPiece = Size / 8;

    size_t used = sizeof(Block);
    size_t pieces = 0;
    Block* nextFree = nullptr;
};

constinit Block* current = nullptr;
constinit Block* firstFree = nullptr;

Block* TakeBlock() {
    if (firstFree == nullptr) return new (::operator new(Block::Size, std::align_val_t(Block::Size))) Block;
    return std::exchange(firstFree, firstFree->nextFree);
}

}  // namespace

void* ValueMemory::Take(size_t size) {
    if (size > Block::LargestPiece) return ::operator new(size);
    // A block left behind here is found again through its pieces.
    if (current == nullptr || current->used + size > Block::Size) current = TakeBlock();
    void* piece = reinterpret_cast<char*>(current) + current->used;
    // Rounds up to keep pieces aligned: 20 bytes take 24.
    current->used += (size + 7) / 8 * 8;
    ++current->pieces;
    return piece;
}

void ValueMemory::GiveBack(void* memory, size_t size) {
    // The size must be the one given to Take, because it decides where the memory came from.
    if (size > Block::LargestPiece) return ::operator delete(memory);
    const size_t place = reinterpret_cast<uintptr_t>(memory) % Block::Size;
    auto* block = reinterpret_cast<Block*>(static_cast<char*>(memory) - place);
    if (--block->pieces > 0) return;
    *block = Block();
    // The current block is still in use, so listing it as free would hand it out twice.
    if (block != current) block->nextFree = std::exchange(firstFree, block);
}

#endif

}  // namespace Engine
